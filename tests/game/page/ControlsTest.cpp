#include "PlayedMatch.h"
#include "core/Stored.h"

namespace {

struct Controls : testing::Test {
  Controls() {
    t.begin();
    t.parkBall();
  }
  int way() {
    t.idle(1);
    const float x = t.me().body.x;
    t.idle(2);
    return (t.me().body.x > x) - (t.me().body.x < x);
  }
  PlayedMatch t;
};

TEST_F(Controls, TheLaterDirectionKeyWinsAndTheEarlierResumes) {
  t.hold(KeyAction::moveLeft);
  t.hold(KeyAction::moveRight);
  EXPECT_EQ(way(), 1);
  t.hold(KeyAction::moveLeft, false);
  EXPECT_EQ(way(), 1);
  t.hold(KeyAction::moveLeft);
  t.hold(KeyAction::moveRight);
  EXPECT_EQ(way(), -1);
  t.hold(KeyAction::moveRight, false);
  t.hold(KeyAction::moveRight);
  t.hold(KeyAction::moveRight, false);
  EXPECT_EQ(way(), -1);
  t.hold(KeyAction::moveLeft, false);
  EXPECT_EQ(way(), 0);
}

TEST_F(Controls, OneThumbSlidesBetweenTheDirectionsWhileTheOtherJumps) {
  const GameButtons& buttons = t.match().controls.buttons;
  t.press(buttons.left, 0);
  t.press(buttons.jump, 1);
  EXPECT_EQ(way(), -1);
  EXPECT_GT(t.me().body.y, standY);
  t.drag(buttons.right, 1);
  EXPECT_EQ(way(), -1);
  t.drag(buttons.right, 0);
  EXPECT_EQ(way(), 1);
  t.cancelTouches();
  EXPECT_EQ(way(), 0);
}

TEST_F(Controls, AHeldKeyOutlastsReversalAndWhistleAndNeverSticks) {
  t.hold(KeyAction::moveRight);
  t.me().moveReverse(.2f);
  EXPECT_EQ(way(), -1);
  t.idle(12);
  EXPECT_EQ(way(), 1);
  t.scoreGoal();
  t.idle(125);
  EXPECT_EQ(way(), 1);
  t.hold(KeyAction::moveRight, false);
  EXPECT_EQ(way(), 0);
}

TEST_F(Controls, AJumpPressedJustBeforeLandingIsMadeThen) {
  t.hit(KeyAction::jump);
  ASSERT_TRUE(t.until([&] { return t.me().body.vy < -4.5; }));
  t.hit(KeyAction::jump);
  t.idle(15);
  EXPECT_GT(t.me().body.y, standY + 20);
}

// 1 if the arrow on the button points right in the picture, -1 if left. Its head is taller than its shaft.
int arrowOf(PlayedMatch& t, const Sprite* button) {
  const Rect box = button->box();
  auto redAt = [&](float aside) { return int(t.pixel(button->parent()->toScreen(box.center() + Vec2{aside * box.w, .155f * box.h})).r); };
  return redAt(.06f) > redAt(-.06f) ? 1 : -1;
}

TEST(ReversedControls, TurnTheArrowsOnTheDirectionButtons) {
  PlayedMatch t(Play::Options{});
  t.begin();
  t.parkBall();
  const GameButtons& buttons = t.match().controls.buttons;
  auto arrows = [&] { return std::pair(arrowOf(t, buttons.left), arrowOf(t, buttons.right)); };
  EXPECT_EQ(arrows(), std::pair(-1, 1));
  t.me().moveReverse(.2f);
  t.idle(2);
  EXPECT_EQ(arrows(), std::pair(1, -1));
  t.idle(15);
  EXPECT_EQ(arrows(), std::pair(-1, 1));
}

TEST(Kickoff, AKeyHeldThroughTheCountdownActsAtTheWhistleAndNotBefore) {
  PlayedMatch t;
  t.launch({});
  t.answer("Start");
  const Hints& hints = t.match().hints;
  ASSERT_TRUE(t.until([&] { return hints.arrowShown(); }, 30));
  EXPECT_EQ(t.match().stage.tutorialArrow->pos().x, t.me().getPosition().x) << "it shows who the player is";
  t.hold(KeyAction::moveLeft);
  t.hit(KeyAction::jump);
  t.reachKickOff();
  EXPECT_FALSE(hints.arrowShown());
  t.idle(10);
  EXPECT_LT(t.me().body.x, -150 * t.ahead() - 20);
  EXPECT_EQ(t.me().body.y, standY);
}

TEST(KeyBindings, AKeyInUseChangesPlaces) {
  engine::TestApp t({.pictures = false});
  const int a = 124, d = 127;
  KeyBindings::set(KeyAction::moveLeft, d);
  EXPECT_EQ(KeyBindings::actionFor(a), KeyAction::moveRight);
  EXPECT_EQ(Stored<int>("key_1").get(), d);
  KeyBindings::reset();
  EXPECT_EQ(KeyBindings::actionFor(a), KeyAction::moveLeft);
  EXPECT_EQ(KeyBindings::actionFor(0), KeyAction::none);
  for (const auto& [key, name] : {std::pair{d, "D"}, {93, "A"}, {85, "9"}, {57, "F11"}, {1000, "M1"}, {59, "Space"}, {9, "#9"}})
    EXPECT_EQ(KeyBindings::keyName(key), name);
}

}  // namespace
