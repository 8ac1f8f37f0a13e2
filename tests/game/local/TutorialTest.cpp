#include "PlayedMatch.h"
#include "game/hud/MenuInGameUseItem.h"
#include "game/hud/ScoreBoard.h"

namespace {

struct Tutorial : testing::Test {
  void expectTask(const std::string& text) {
    ASSERT_TRUE(t.until([&] { return t.findText(text); })) << text;
  }
  void walk(KeyAction way, TutorialCourse::Step until) {
    t.hold(way);
    ASSERT_TRUE(t.until([&] { return lesson() == until; }));
    t.hold(way, false);
  }
  void kickBall(KeyAction kick) {
    ASSERT_TRUE(t.until([&] { return t.match().local.goalPauseFrames == 0; }));
    t.match().ball.launch({.x = t.me().body.x + 35, .y = floorLevel});
    t.hit(kick);
    t.step(10);
  }
  void closeAlert(const std::string& text) {
    expectTask(text);
    t.answer("Okay");
    t.reachKickOff();
  }
  TutorialCourse::Step lesson() { return t.match().tutorial.tutorialStep; }
  PlayedMatch t;
};

TEST_F(Tutorial, LeadsFromTheFirstStepsToTheEndOfARealMatch) {
  using enum TutorialCourse::Step;
  delegate()->gotoTutorial();
  t.answer("Start");
  expectTask("Move to shown place");
  walk(KeyAction::moveRight, moveLeft);
  walk(KeyAction::moveLeft, highKick);

  expectTask("Shoot using high shoot button");
  kickBall(KeyAction::lowKick);
  EXPECT_EQ(lesson(), highKick);
  EXPECT_EQ(t.heard("wrong.wav"), 1);
  kickBall(KeyAction::highKick);
  expectTask("Shoot using low shoot button");
  kickBall(KeyAction::lowKick);

  expectTask("Kick to break the ice");
  for (int kick = 0; kick < 10; ++kick) {
    EXPECT_TRUE(t.me().isFrozen());
    t.hit(KeyAction::lowKick);
    t.step(15);
  }
  expectTask("Score a goal");
  t.scoreGoal();
  closeAlert("defending opponent");

  t.concedeGoal();
  t.idle(125);
  EXPECT_EQ(lesson(), scoreAgainst);
  t.scoreGoal();
  closeAlert("one of your super powers");
  t.hit(KeyAction::topPower);
  t.idle(2);
  EXPECT_GT(t.rival().getGoalAreaScale(), 1);
  t.scoreGoal();
  closeAlert("Game Time!");

  EXPECT_TRUE(t.match().stage.scoreBoard->shown());
  EXPECT_EQ(t.match().stage.useItemMenu->powersLeft(), 3);
  const int cheers = t.heard("score");
  t.concedeGoal();
  EXPECT_EQ(std::pair(t.ownGoals(), t.rivalGoals()), std::pair(0, 1));
  EXPECT_EQ(t.heard("score"), cheers);
  EXPECT_TRUE(t.until([&] { return t.match().context.endShown; }, 200));
}

TEST_F(Tutorial, ACallBeforeItsStartDoesNotHoldIt) {
  delegate()->gotoTutorial();
  ASSERT_TRUE(t.comes([&] { return t.findText("Start"); }));
  t.background();
  t.foreground();
  t.answer("Start");
  expectTask("Move to shown place");
  walk(KeyAction::moveRight, TutorialCourse::Step::moveLeft);
}

TEST_F(Tutorial, TheOpponentDoesNotPlayBeforeHeIsSeen) {
  delegate()->gotoTutorial();
  t.answer("Start");
  expectTask("Move to shown place");
  t.match().tutorial.tutorialStep = TutorialCourse::Step::scoreAlone;
  t.match().stage.ball->visible(true);
  t.scoreGoal();
  expectTask("defending opponent");
  const float place = t.rival().body.x;
  t.match().menus.back();  // opens the menu above the notice
  t.match().menus.back();  // closes it, so the match goes on behind the notice
  t.step(120);
  EXPECT_EQ(t.rival().body.x, place);
}

}  // namespace
