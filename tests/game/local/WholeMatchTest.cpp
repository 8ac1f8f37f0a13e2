#include "PlayedMatch.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "game/hud/ScoreBoard.h"
#include "game/skills/Api.h"

namespace {

// Plays to the final whistle. `change` presses and releases the player's controls.
void playToTheEnd(PlayedMatch& t, float mistakes, const std::function<void(Button, bool)>& change) {
  Autopilot person(t.match(), mistakes);
  ASSERT_TRUE(t.until(
      [&] {
        person.step(change);
        return t.match().context.matchOver;
      },
      600));
}

void expectResultAndWayHome(PlayedMatch& t) {
  EXPECT_EQ(t.match().stage.scoreBoard->getScore1(), GameManager::getEncryptedData("p1Score"));
  EXPECT_EQ(t.match().stage.scoreBoard->getScore2(), GameManager::getEncryptedData("p2Score"));
  EXPECT_EQ(t.heard("end.wav"), 1);
  t.step(240);
  t.answer("Continue");
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
}

TEST(WholeMatch, ACupLevelIsWonWithTheKeys) {
  PlayedMatch t;
  auto* cups = ZebCupManager::getInstance();
  cups->selectedCup = 0;
  cups->startedNewCup(0);
  cups->gotoMatch(0);
  t.answer("Start");
  t.reachKickOff();
  const ScoreBoard& board = *t.match().stage.scoreBoard;
  const auto nameOf = [&](int side) { return (side == 1 ? board.name1Label : board.name2Label)->text(); };
  EXPECT_EQ(nameOf(t.match().context.mySide), UserSettings::getInstance()->getUsername());
  EXPECT_EQ(nameOf(t.match().context.opponentSide()), cups->rivalName(0));
  playToTheEnd(t, 0, [&](Button button, bool down) { t.hold(KeyAction(button), down); });
  EXPECT_GT(t.ownGoals(), t.rivalGoals());
  EXPECT_GT(t.heard("kick"), 10);
  expectResultAndWayHome(t);
  EXPECT_EQ(cups->getCupLevel(0), 1);
}

TEST(WholeMatch, IsWonWithFingersInTheLargeStadium) {
  PlayedMatch t;
  t.begin({.difficulty = 1, .rules = {.length = 60}, .largeStadium = true});
  playToTheEnd(t, 0, [&](Button button, bool down) {
    Sprite* sprite = t.match().controls.buttons.all()[size_t(button) - 1];
    down ? t.press(sprite, int(button)) : t.release(int(button));
  });
  EXPECT_GT(t.ownGoals(), t.rivalGoals());
  expectResultAndWayHome(t);
}

TEST(WholeMatch, IsLostByWhoStandsStill) {
  PlayedMatch t;
  t.begin({.difficulty = 1});
  ASSERT_TRUE(t.until([&] { return t.match().context.matchOver; }, 300));
  EXPECT_LT(t.ownGoals(), t.rivalGoals());
}

class FrameRates : public testing::TestWithParam<int> {};

TEST_P(FrameRates, FigureBallAndClockMoveAlikeAndEvenly) {
  const int fps = GetParam();
  const float dt = 1 / float(fps);
  PlayedMatch t;
  t.begin();
  PlayerSkillManager::getInstance()->setSkillLevels(t.match().context.mySide, {});
  t.match().ball.launch({.y = 140, .vx = 1});
  const float x = t.me().body.x;
  const float clock = t.match().local.secondsLeft;
  t.hold(t.ahead() > 0 ? KeyAction::moveRight : KeyAction::moveLeft);
  for (int frame = 0; frame < fps / 2; ++frame) {
    const float drawn = t.me().pos().x;
    t.idle(1, dt);
    const float moved = (t.me().pos().x - drawn) * t.ahead();
    if (float(frame) * dt >= 2 / 60.f) {
      ASSERT_NEAR(moved, 150_u * dt, .02) << frame;
    } else if (fps <= 60) {
      EXPECT_GT(moved, 0) << "the very next frame answers";
    }
  }
  EXPECT_NEAR((t.me().body.x - x) * t.ahead(), 75, 2.6);
  EXPECT_NEAR(t.match().ball.y, 104.6, 2.6);
  EXPECT_NEAR(clock - t.match().local.secondsLeft, .5, .02);
}

TEST_P(FrameRates, AKnockedOutHeadSwaysAsFar) {
  PlayedMatch t;
  t.begin();
  t.parkBall();
  t.rival().comaIn();
  float farthest = 0, before = 0;
  int turns = 0;  // back and forth
  float way = 0;
  for (int frame = 0; frame < GetParam() * 2; ++frame) {
    t.idle(1, 1 / float(GetParam()));
    const float now = t.rival().headNode()->turn();
    farthest = std::max(farthest, std::abs(now));
    if ((now - before) * way < 0) ++turns;
    if (now != before) way = now - before;
    before = now;
  }
  EXPECT_NEAR(farthest, 7.5f, .2f);
  EXPECT_LE(turns, 2);
}
INSTANTIATE_TEST_SUITE_P(LocalMatch, FrameRates, testing::Values(30, 60, 144));

TEST(LocalMatch, AGoalStopsTheClockUntilTheWhistleSendsTheBallToWhoConceded) {
  PlayedMatch t;
  t.begin();
  t.scoreGoal();
  EXPECT_EQ(t.ownGoals(), 1);
  const float clock = t.match().local.secondsLeft;
  t.idle(110);
  EXPECT_EQ(t.match().local.secondsLeft, clock);
  EXPECT_EQ(t.ownGoals(), 1);
  t.idle(12);
  EXPECT_TRUE(t.match().context.ballInPlay);
  EXPECT_GT(t.match().ball.vx * t.ahead(), 2);
}

TEST(LocalMatch, AGoldenGoalDecidesADraw) {
  PlayedMatch t;
  t.begin({.rules = {.length = 1, .goldenGoal = true}});
  t.parkBall();
  t.idle(120);
  ASSERT_TRUE(t.match().stage.scoreBoard->goldenGoal);
  EXPECT_FALSE(t.match().context.matchOver);
  t.concedeGoal();
  t.idle(110);
  EXPECT_TRUE(t.match().context.matchOver);
}

TEST(LocalMatch, TheGoalLimitEndsAnUntimedMatchWithThatScore) {
  PlayedMatch t;
  t.begin({.rules = {.goalLimit = 2, .timed = false}});
  for (int goal = 0; goal < 2; ++goal) {
    EXPECT_FALSE(t.match().context.matchOver);
    t.scoreGoal();
    t.idle(125);
  }
  EXPECT_TRUE(t.match().context.matchOver);
  EXPECT_EQ(t.ownGoals(), 2);
}

TEST(LocalMatch, WithoutATimeLimitTheBoardHasNoTimeUntilTheKickOffThenCountsUp) {
  PlayedMatch t;
  PlayedMatch::launch({.rules = {.timed = false}});
  t.answer("Start");
  ASSERT_TRUE(t.until([&] { return t.find("clock"); }));
  EXPECT_EQ(t.label("clock"), "-");
  t.reachKickOff();
  t.idle(2);
  EXPECT_EQ(t.label("clock"), "0");
  t.idle(60);
  EXPECT_EQ(t.label("clock"), "1");
}

TEST(LocalMatch, AWedgedBallIsLifted) {
  PlayedMatch t;
  t.begin();
  t.match().stage.player1->body.x = -28;
  t.match().stage.player2->body.x = 28;
  t.match().ball.launch({.y = floorLevel});
  t.idle(3);
  EXPECT_GT(t.match().ball.y, 0);
}

TEST(LocalMatch, HeadButtsKnockOutUnlessTheRulesForbidThem) {
  PlayedMatch t;
  t.begin();
  t.parkBall();
  for (bool hits : {false, true}) {
    t.match().context.localRules.hits = hits;
    t.me().body.x = t.rival().body.x - 36 * t.ahead();
    for (int butt = 0; butt < 3; ++butt) {
      t.hit(KeyAction::highKick);
      t.idle(16);
    }
    EXPECT_EQ(t.rival().isComa(), hits);
  }
}

// ---- Objectives

struct Objective : testing::Test {
  void begin(ZebCupObjective objective) {
    objective.available = true;
    objective.description = "The task";
    auto* cups = ZebCupManager::getInstance();
    cups->gotoCustomMatch(5, -1, 0, 0, {}, "", false, 0, 1, false);
    cups->objective = objective;
    t.answer("Start");
    t.reachKickOff();
  }
  bool failed() const { return ZebCupManager::getInstance()->objective.failed; }
  PlayedMatch t;
};

TEST_F(Objective, TheFirstGoalAfterAHeadStartGoesToWhoScoredIt) {
  begin({.startScoreOpponent = 2});
  t.scoreGoal();
  EXPECT_EQ(std::pair(t.ownGoals(), t.rivalGoals()), std::pair(1, 2));
  EXPECT_EQ(t.heard("score"), 1);
  EXPECT_EQ(t.heard("gol-yedi"), 0);
}

TEST_F(Objective, AnExactScoreIsTickedAndOneGoalMoreFailsIt) {
  begin({.exactScorePlayer = 1, .exactScoreOpponent = 0});
  t.scoreGoal();
  EXPECT_EQ(t.heard("correct.wav"), 1);
  t.idle(125);
  t.scoreGoal();
  EXPECT_TRUE(failed());
  EXPECT_TRUE(t.until([&] { return t.findText("Objective Failed"); }));
}

TEST_F(Objective, AnExactScoreFailsByAGoalOfTheRivalToo) {
  begin({.exactScorePlayer = 1, .exactScoreOpponent = 0});
  t.concedeGoal();
  EXPECT_TRUE(failed());
}

TEST_F(Objective, ConcedingEndsAMatchThatAllowsNoGoals) {
  begin({.giveNoGoals = true});
  t.concedeGoal();
  t.idle(125);
  EXPECT_TRUE(failed() && t.match().context.matchOver);
}

TEST_F(Objective, ForbiddenMovesStayUndoneAndForcedOnesGoOn) {
  begin({.dontLeaveYourSide = true, .onlyLowKick = true, .constantJump = true});
  t.parkBall();
  t.hit(KeyAction::highKick);
  t.idle(2);
  EXPECT_FALSE(t.me().body.swinging);
  t.hold(t.ahead() > 0 ? KeyAction::moveRight : KeyAction::moveLeft);
  int stepsInAir = 0;
  for (int i = 0; i < 120; ++i) {
    t.idle(1);
    stepsInAir += t.me().body.y > standY;
  }
  EXPECT_GT(stepsInAir, 110);
  EXPECT_EQ(t.me().body.x * t.ahead(), -10);
}

TEST_F(Objective, WaitingBeforeTheOwnGoalIsWarnedThenCardedThenFrozen) {
  begin({.getNoCardsFromRefree = true});
  t.parkBall();
  t.me().body.x = -200 * t.ahead();
  t.rival().body.x = 0;
  const int side = t.match().context.mySide;
  t.idle(350);
  EXPECT_FALSE(t.match().stage.warningSigns[side]->visible());
  t.idle(20);
  EXPECT_TRUE(t.match().stage.warningSigns[side]->visible());
  t.idle(300);
  EXPECT_EQ(t.heard("refree-whistle"), 1);
  t.idle(30);
  EXPECT_TRUE(t.me().isFrozen());
  t.idle(30);
  EXPECT_TRUE(failed() && t.match().context.matchOver);
}

TEST(LocalMatch, ACardThatTheWhistleOvertakesFreezesNobody) {
  PlayedMatch t;
  t.begin();
  t.parkBall();
  t.me().body.x = -200 * t.ahead();
  t.rival().body.x = 0;
  ASSERT_TRUE(t.until([&] {
    t.match().computer.offlineAI->reset();
    return t.me().body.warnedTime > 3;
  }));
  t.concedeGoal();
  t.idle(240);
  EXPECT_TRUE(t.match().context.ballInPlay);
  EXPECT_FALSE(t.me().isFrozen());
  EXPECT_EQ(t.heard("freeze.wav"), 0);
}

TEST_F(Objective, WhoIsBehindMayWait) {
  begin({.startScoreOpponent = 1});
  t.parkBall();
  t.me().body.x = -200 * t.ahead();
  t.rival().body.x = 0;
  t.idle(700);
  EXPECT_EQ(t.heard("warning.wav"), 0);
}

}  // namespace
