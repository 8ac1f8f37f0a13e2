// Room features and objectives in the match itself: each does what its text says.
#include "PlayedMatch.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/items/PopupSelectItems.h"

namespace {

struct Promise {
  const char* text;
  CustomMatch match;
  std::function<bool(PlayedMatch&)> kept;  // asked half a second after a whistle
};
void PrintTo(const Promise& promise, std::ostream* out) { *out << promise.text; }

bool swingsWithin(PlayedMatch& t, int frames) {
  bool swung = false;
  while (frames-- > 0) {
    t.idle(1);
    swung |= t.me().body.swinging;
  }
  return swung;
}

bool kicksWith(PlayedMatch& t, KeyAction key) {
  t.idle(30);
  t.hit(key);
  return swingsWithin(t, 3);
}

bool somethingHappened(PlayedMatch& t) {
  const PlayerActor& me = t.me();
  const auto& stage = t.match().stage;
  return me.isFrozen() || me.isSizeUp() || me.isInvisible() || me.isMoveReverse() || me.body.clone || me.body.fireShot ||
         me.getGoalAreaScale() != 1 || stage.bombSprite->visible();
}

const Promise promises[] = {
    {"No super powers allowed",
     {.feature = RoomFeature::noSuperPowers, .powerSlots = 3},
     [](PlayedMatch& t) { return t.match().computer.offlineAI->stock.empty() && t.match().stage.useItemMenu->powersLeft() == 0; }},
    {"Referee ends the game",
     {.feature = RoomFeature::refereeEndsAnyTime, .rules = {.length = 300}},
     [](PlayedMatch& t) { return t.match().local.secondsLeft < 115; }},
    {"Something random happens", {.feature = RoomFeature::chaos}, somethingHappened},
    {"Every shoot is on fire",
     {.feature = RoomFeature::fireball},
     [](PlayedMatch& t) { return t.me().body.fireShot && t.rival().body.fireShot; }},
    {"A new random item",
     {.feature = RoomFeature::randomItem},
     [](PlayedMatch& t) { return t.match().stage.useItemMenu->powersLeft() == 1; }},
    {"every shoot is on fire",
     {.feature = RoomFeature::opponentFireball},
     [](PlayedMatch& t) { return !t.me().body.fireShot && t.rival().body.fireShot; }},
    {"always invisible",
     {.feature = RoomFeature::opponentInvisible},
     [](PlayedMatch& t) { return t.rival().isInvisible() && !t.me().isInvisible(); }},
    {"always starts with the ball",
     {.feature = RoomFeature::opponentStartsWithBall},
     [](PlayedMatch& t) { return t.match().ball.x * t.ahead() > 50; }},
    {"has small goal",
     {.feature = RoomFeature::opponentSmallGoal},
     [](PlayedMatch& t) { return t.rival().getGoalAreaScale() < 1 && t.me().getGoalAreaScale() == 1; }},
    {"player is big", {.feature = RoomFeature::opponentBig}, [](PlayedMatch& t) { return t.rival().isSizeUp() && !t.me().isSizeUp(); }},
    {"cannot kick",
     {.constraint = 1},
     [](PlayedMatch& t) { return !kicksWith(t, KeyAction::highKick) && !kicksWith(t, KeyAction::lowKick); }},
    {"always be kicking", {.constraint = 4}, [](PlayedMatch& t) { return swingsWithin(t, 20); }},
    {"Only high kick",
     {.constraint = 5},
     [](PlayedMatch& t) { return kicksWith(t, KeyAction::highKick) && !kicksWith(t, KeyAction::lowKick); }},
    {"Only low kick",
     {.constraint = 6},
     [](PlayedMatch& t) { return kicksWith(t, KeyAction::lowKick) && !kicksWith(t, KeyAction::highKick); }},
};

class CupPromise : public testing::TestWithParam<Promise> {};

TEST_P(CupPromise, HoldsAfterEveryWhistle) {
  const Promise& promise = GetParam();
  PlayedMatch t;
  t.begin(promise.match);
  EXPECT_NE(ZebCupManager::getInstance()->objective.composedText.find(promise.text), std::string::npos);
  for (int whistle = 0; whistle < 3; ++whistle) {
    t.idle(30);
    EXPECT_TRUE(promise.kept(t)) << "whistle " << whistle;
    // Long enough for a power to wear off, where a room's rule must not.
    t.parkBall();
    t.me().body.x = -30 * t.ahead();
    t.rival().body.x = 30 * t.ahead();
    t.idle(700);
    if (promise.match.feature != RoomFeature::chaos && promise.match.feature != RoomFeature::opponentStartsWithBall) {
      EXPECT_TRUE(promise.kept(t)) << "long after whistle " << whistle;
    }
    t.match().local.secondsLeft += 12;
    whistle % 2 ? t.scoreGoal() : t.concedeGoal();
    t.idle(120);
  }
}
INSTANTIATE_TEST_SUITE_P(Cups, CupPromise, testing::ValuesIn(promises));

TEST(CupObjective, EveryWhistleMakesTheBootsWilder) {
  PlayedMatch t;
  t.begin({.constraint = 4});
  auto kicksInTwoSeconds = [&t] {
    int kicks = 0;
    for (int i = 0; i < 120; ++i) {
      const MatchBody& body = t.me().body;
      t.parkBall({body.x + 40 * t.ahead(), body.y});
      const float before = body.kickCooldown;
      t.idle(1);
      kicks += body.kickCooldown > before;
    }
    return kicks;
  };
  const int atFirst = kicksInTwoSeconds();
  t.idle(7);  // so that the new kicks don't coincide with those there are
  t.match().goals.onEventRemoteResetPositions();
  EXPECT_GT(kicksInTwoSeconds(), atFirst + 4);
}

TEST(CupObjective, ACardJustBeforeTheFinalWhistleCounts) {
  PlayedMatch t;
  t.begin({.constraint = 7});
  t.scoreGoal();
  t.idle(200);
  t.match().wastingReferee.cardActionForPlayer(t.match().context.mySide);
  t.idle(60);
  t.match().local.endMatch();
  EXPECT_TRUE(t.until([&] { return t.findText("Objective Failed"); }));
}

// From the home page over the ladder into a level and back, as the player goes.
struct CupLevel : testing::Test {
  void openLadder() {
    cups.setCupLevel(0, 1);
    t.tap("offline");
    t.tap("Beginner");
    t.step(30);
  }
  void enter() {
    t.tap(t.find("step 2"));
    ASSERT_TRUE(t.comes([&] { return t.findText("Special Objective"); }));
    cups.objective = {.scoreAtLeast = 2, .description = "Score twice.", .available = true};
    t.answer("Start");
    ASSERT_TRUE(t.until([&] { return t.match().stage.popupSelectItems->popup->isOpenComplete(); }));
    t.match().stage.popupSelectItems->close();
    t.reachKickOff();
  }
  void play(int goals) {
    ASSERT_NO_FATAL_FAILURE(enter());
    while (goals--) {
      t.scoreGoal();
      t.idle(125);
    }
    t.match().local.endMatch();
  }
  void goHome(const std::string& verdict, const std::string& title) {
    ASSERT_TRUE(t.until([&] { return t.findText(verdict); })) << verdict;
    t.answer("Okay");
    ASSERT_TRUE(t.comes([&] { return t.findText("Continue"); }));
    EXPECT_TRUE(t.findText(title));
    t.answer("Continue");
    ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }));
    ASSERT_TRUE(t.comes(isCupLadderOpen));
    t.step(60);
  }
  PlayedMatch t;
  ZebCupManager& cups = *ZebCupManager::getInstance();
};

TEST_F(CupLevel, AWinCountsOnlyWithItsObjective) {
  openLadder();
  play(1);
  goHome("Objective Failed", "Failed");
  EXPECT_EQ(cups.getCupLevel(0), 1);
  play(2);
  goHome("Objective Completed", "You Won");
  EXPECT_NEAR(t.find("player")->toScreen({}).x, t.find("step 3")->toScreen({}).x, 1);
  EXPECT_TRUE(t.findText("2 - 0"));
  EXPECT_EQ(cups.getObjectiveStringForLevel(1), "Score twice.");
}

TEST_F(CupLevel, LeavingItLeadsBackToItsLadder) {
  openLadder();
  ASSERT_NO_FATAL_FAILURE(enter());
  t.scoreGoal();
  t.idle(125);
  t.tap("settings");
  t.match().local.endMatch();
  t.tap("exit");
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Modes && isCupLadderOpen(); }));
  EXPECT_EQ(cups.getCupLevel(0), 1);
  EXPECT_EQ(t.heard("end.wav"), 0) << "what was left would still be booked, and a custom match as a level";
}

}  // namespace
