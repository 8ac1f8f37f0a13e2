#include "PlayedMatch.h"
#include "engine/Particles.h"
#include "game/hud/MenuInGameUseItem.h"

namespace {

struct Powers : testing::Test {
  void use(const std::string& power) {
    MenuInGameUseItem* menu = t.match().stage.useItemMenu;
    menu->setSelected({power});
    menu->reset();
    t.hit(KeyAction::topPower);
    t.idle(2);
  }
  PlayedMatch t;
};

TEST_F(Powers, EachBefallsTheRightSideForItsTimeOrUntilTheNextWhistle) {
  t.begin({.rules = {.length = 300, .powerSeconds = 2, .timeWasting = false}});
  const std::pair<const char*, std::function<bool()>> powers[] = {
      {"playerup", [&] { return t.me().isSizeUp(); }},
      {"freeze", [&] { return t.rival().isFrozen(); }},
      {"movereverse", [&] { return t.rival().isMoveReverse(); }},
      {"goalsmall", [&] { return t.me().getGoalAreaScale() == .5f; }},
      {"goallarge", [&] { return t.rival().getGoalAreaScale() == 1.5f; }},
      {"invisibility", [&] { return t.me().isInvisible(); }},
      {"clone", [&] { return bool(t.me().body.clone); }},
  };
  for (const auto& [name, inForce] : powers) {
    t.parkBall();
    use(name);
    t.idle(110);
    EXPECT_TRUE(inForce()) << name;
    t.idle(15);
    EXPECT_FALSE(inForce()) << name;
    use(name);
    t.match().goals.onEventRemoteResetPositions();
    EXPECT_FALSE(inForce()) << name;
  }
}

TEST_F(Powers, TheBoardMarksWhoHasSomeLeft) {
  t.begin();
  MenuInGameUseItem* menu = t.match().stage.useItemMenu;
  menu->setSelected({"freeze"});
  menu->reset();
  t.match().computer.offlineAI->stock.clear();
  t.idle(2);
  const bool onTheLeft = t.match().context.mySide == 1;
  EXPECT_EQ(bool(t.find("powers1")), onTheLeft);
  EXPECT_EQ(bool(t.find("powers2")), !onTheLeft);
}

TEST_F(Powers, ALargeGoalShrinksToTheSizeThatTheRoomGivesIt) {
  t.begin({.rules = {.length = 300, .goalArea = 1.2f, .powerSeconds = 2}});
  t.parkBall();
  use("goallarge");
  EXPECT_EQ(t.rival().getGoalAreaScale(), 1.5f);
  t.idle(125);
  EXPECT_EQ(t.rival().getGoalAreaScale(), 1.2f);
}

TEST_F(Powers, ExtraTimeLengthensTheMatchAndNotOnlyItsBoard) {
  t.begin();
  const float left = t.match().local.secondsLeft;
  use("plustime");
  EXPECT_NEAR(t.match().local.secondsLeft, left + extraTimeSeconds, .1f);
}

TEST_F(Powers, NoneIsSpentBetweenAGoalAndTheWhistle) {
  t.begin();
  t.scoreGoal();
  use("playerup");
  EXPECT_FALSE(t.me().isSizeUp());
  EXPECT_EQ(t.match().stage.useItemMenu->powersLeft(), 1);
}

TEST_F(Powers, AFrozenBallHangsUntilAPowerShotTakesIt) {
  t.begin();
  BallPhysics& ball = t.match().ball;
  ball.launch({.x = t.me().body.x + 40 * t.ahead(), .y = -40});
  use("ballfreeze");
  use("powershot");
  t.idle(60);
  EXPECT_EQ(ball.y, -40);
  t.hit(KeyAction::lowKick);
  t.idle(2);
  EXPECT_GT(ball.vx * t.ahead(), 19);
  EXPECT_TRUE(t.match().stage.fireball->active());
  EXPECT_FALSE(t.me().body.fireShot);
}

TEST_F(Powers, TheCloneSavesAShot) {
  t.begin();
  use("clone");
  t.me().body.x = 0;
  t.match().ball.launch({.x = -120 * t.ahead(), .y = 0, .vx = -12 * t.ahead()});
  t.idle(30);
  EXPECT_EQ(t.rivalGoals(), 0);
  EXPECT_GT(t.match().ball.vx * t.ahead(), 0);
}

TEST_F(Powers, TheBombSparesItsOwnerAndKnocksOutTheOtherAtHisTouch) {
  t.begin();
  use("explodeBall");
  for (PlayerActor* figure : {&t.me(), &t.rival()}) {
    t.match().ball.launch({.x = figure->body.x, .y = -10, .vy = -4});
    t.idle(6);
    EXPECT_EQ(figure->isComa(), figure == &t.rival());
  }
  EXPECT_EQ(t.heard("explosion.wav"), 1);
}

TEST_F(Powers, InTheBombRoomOneBombFollowsTheOther) {
  t.begin({.rules = {.bombMin = 1, .bombMax = 1}, .powerMode = "bomb"});
  t.idle(65);
  EXPECT_EQ(t.heard("explosion.wav"), 1);
  t.parkBall();
  t.idle(7 * 60);
  EXPECT_EQ(t.heard("explosion.wav"), 2);
}

TEST_F(Powers, EveryWhistleBringsARandomItemThatTheRulesAllow) {
  t.begin({.rules = {.powers = 1 << int(match::Item::Clone) | 1 << int(match::Item::ExplodeBall)},
           .powerMode = "randomPower",
           .powerSlots = 3});
  for (int whistle = 0; whistle < 2; ++whistle) {
    t.hit(KeyAction::middlePower);
    t.idle(2);
    EXPECT_TRUE(t.me().body.clone);
    t.scoreGoal();
    t.idle(125);
    EXPECT_FALSE(t.me().body.clone);
  }
}

TEST_F(Powers, TheComputerTakesNoneThatTheRoomMakesPointless) {
  using enum match::Item;
  t.begin({.difficulty = 10, .feature = RoomFeature::opponentInvisible, .powerMode = "fireball", .powerSlots = 3});
  std::set<match::Item> taken;
  for (int i = 0; i < 100; ++i) {
    const auto items = t.match().computer.selectItemsForAI();
    EXPECT_EQ(std::set(items.begin(), items.end()).size(), 3u);
    taken.insert(items.begin(), items.end());
  }
  EXPECT_EQ(taken, (std::set{GoalLarge, Freeze, Clone, GoalSmall, PlayerUp, MoveReverse}));
}

}  // namespace
