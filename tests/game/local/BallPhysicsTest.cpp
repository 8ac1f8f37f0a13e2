#include <gtest/gtest.h>

#include <cmath>

#include "game/local/BallPhysics.h"
#include "game/local/Pitch.h"

namespace {

TEST(BallPhysics, BouncesLowerAndLowerUntilItLiesStillAndSilent) {
  BallPhysics ball;
  int bounces = 0;
  ball.onBounce = [&](BallPhysics::Surface) { ++bounces; };
  ball.launch({.y = 100});
  for (int i = 0; i < 900; ++i) ball.step();
  EXPECT_EQ(ball.y, floorLevel);
  EXPECT_EQ(ball.vy, 0);
  EXPECT_TRUE(bounces >= 4 && bounces <= 8) << bounces;
}

TEST(BallPhysics, TheNetTakesTheSpeedAndTheWallAboveItGivesMoreBack) {
  for (const auto& [y, share] : {std::pair{-40.f, .4f}, {100.f, 1.2f}}) {
    BallPhysics ball;
    ball.launch({.x = 243, .y = y, .vx = 10});
    ball.step();
    EXPECT_NEAR(ball.vx, -10 * share, .15) << y;
  }
}

TEST(BallPhysics, NeverPassesThroughACrossbarNorLeavesThePitch) {
  for (const auto& [size, pace] : {std::pair{1.f, 1.f}, {.5f, 2.f}, {2.f, 1.5f}}) {
    for (int shot = 0; shot < 200; ++shot) {
      BallPhysics ball;
      ball.pitch.rules.ballSize = size;
      ball.pitch.rules.ballSpeed = pace;
      const float angle = float(shot) * .1f;
      ball.launch(
          {.x = shot % 2 ? 228.f : -228.f, .y = shot % 4 < 2 ? -10.f : 80.f, .vx = 10 * std::cos(angle), .vy = 10 * std::sin(angle)});
      for (int i = 0; i < 120; ++i) {
        const Flight before = ball;
        ball.step();
        const bool overGoal = std::abs(before.x) > 215 && std::abs(ball.x) > 215;
        ASSERT_FALSE(overGoal && (before.y < 37) != (ball.y < 37)) << size << " " << shot;
        ASSERT_TRUE(std::abs(ball.x) < 256 && ball.y < 166 && ball.y > -66) << size << " " << shot;
      }
    }
  }
}

TEST(BallPhysics, KicksAreMirrorImagesThatReachTheGoal) {
  for (const auto& [high, fire] : {std::pair{true, false}, {false, false}, {false, true}}) {
    std::array<float, 2> heightAtGoal{};
    for (int side : {1, 2}) {
      BallPhysics ball;
      const BallPhysics::Striker who{.side = side, .head = {-25 * forward(side), standY}};
      ball.launch({.x = -50 * forward(side), .y = floorLevel});
      EXPECT_FALSE(ball.kickReaches(who)) << "it lies behind";
      ball.launch({.y = floorLevel + 1});
      ASSERT_TRUE(ball.kickReaches(who));
      ball.kick(who, high, fire);
      for (int i = 0; i < 100 && std::abs(ball.x) < goalLine; ++i) ball.step();
      EXPECT_GT(ball.x * forward(side), goalLine);
      heightAtGoal[side - 1] = ball.y;
    }
    EXPECT_NEAR(heightAtGoal[0], heightAtGoal[1], .1);
    EXPECT_LT(heightAtGoal[0], high ? 37 : -30);
    EXPECT_EQ(heightAtGoal[0] > 0, high);
  }
}

TEST(BallPhysics, JugglingInTheOwnHalfWearsOff) {
  auto sixthHeader = [](float x) {
    BallPhysics ball;
    for (int i = 0; i < 6; ++i) {
      ball.launch({.x = x + 1, .y = standY + 28, .vy = -6});
      ball.head({.side = 1, .head = {x, standY}});
    }
    return Flight(ball);
  };
  EXPECT_NEAR(sixthHeader(100).vy, 6, .05);
  EXPECT_LT(sixthHeader(-100).vy, 5);
  EXPECT_GT(sixthHeader(-100).vx, 5 * sixthHeader(100).vx);
}

}  // namespace
