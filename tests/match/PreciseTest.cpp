#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Played.h"

namespace match {

using testing::ElementsAre;

struct Precise : Played {
  explicit Precise(Rules rules = {}) : Played((rules.precise = true, rules)) {}
};

TEST(MatchPrecise, AKickBecomesAGoal) {
  Precise match;
  match.inputs[0] = {{7'200'000, button::right, 0}, {7'900'000, 0, 0}, {7'966'668, 0, button::highKick}};
  match.to(10'580'000);
  EXPECT_EQ(match.when(EventKind::BallTouched, 0).front(), 7'966'668) << "at the input's own time";
  EXPECT_THAT(match.when(EventKind::Goal, 0), ElementsAre(8'580'000));
  EXPECT_EQ(match.state.clock, 88.42399999999807);
  EXPECT_THAT(match.when(EventKind::Kickoff), ElementsAre(10'580'000));
}

TEST(MatchPrecise, AFuseWithoutLengthBurnsAllTheSame) {
  Precise match;
  match.to(7'000'000);
  match.state.bombArmed = true;
  match.state.bombFuse = 0;
  match.steps(1);
  EXPECT_FALSE(match.state.bombArmed);
  EXPECT_EQ(match.state.bombFuse, -.004);
}

TEST(MatchPrecise, AJumpWithinAStep) {
  Precise early, late;
  early.inputs[0] = {{early.state.time + 1000, 0, button::jump}};
  late.inputs[0] = {{late.state.time + 3000, 0, button::jump}};
  early.steps(1);
  late.steps(1);
  EXPECT_GT(early.state.players[0].y, late.state.players[0].y);
  EXPECT_GT(late.state.players[0].y, -45);
  early.steps(500);
  EXPECT_EQ(early.state.players[0].y, -45);
  EXPECT_EQ(early.state.players[0].vy, 0);
}

TEST(MatchPrecise, AJumpWhileFallingStartsAtTheLanding) {
  Precise match;
  const PlayerState& player = match.state.players[0];
  match.press(0, button::jump);
  while (player.vy >= -230) match.steps(1);
  match.press(0, button::jump);
  match.steps(1);
  EXPECT_TRUE(player.jumpQueued);
  while (player.vy < 0) match.steps(1);
  EXPECT_FALSE(player.jumpQueued);
  EXPECT_GT(player.y, -45);
}

TEST(MatchPrecise, ABallAtRestIsSilent) {
  Precise match;
  match.state.ballY = -60;
  match.state.ballVy = 0;
  match.state.ballVx = 20;
  match.steps(250);
  EXPECT_EQ(match.count(EventKind::BallFloor), 0);
  EXPECT_EQ(match.state.ballY, -60);
  EXPECT_GT(match.state.ballX, 15);
}

TEST(MatchPrecise, AHeadButtLandsATenthOfASecondLater) {
  Precise match;
  match.state.players[0].x = 0;
  match.state.players[1].x = 36;
  match.state.ballX = -100;
  const int64_t start = match.state.time;
  match.press(0, button::highKick);
  match.steps(30);
  EXPECT_THAT(match.when(EventKind::PlayerHit, 0), ElementsAre(start + 100'000));
  EXPECT_EQ(match.events.back().value, 1);
  match.press(0, button::lowKick);
  match.steps(30);
  EXPECT_EQ(match.count(EventKind::PlayerHit), 1) << "he can't be hit again so soon, and nobody hears of it";
}

TEST(MatchPrecise, TheKickThatBreaksTheIceHitsNobody) {
  Precise match;
  match.state.players[0].x = 0;
  match.state.players[1].x = 36;
  match.state.ballX = -100;
  match.use(1, Item::Freeze);
  match.steps(1);
  match.state.players[0].breakKicks = 1;
  match.press(0, button::lowKick);
  match.steps(30);
  EXPECT_EQ(match.count(EventKind::FreezeKick, 0), 1);
  EXPECT_EQ(match.state.players[0].frozenTime, 0);
  EXPECT_EQ(match.count(EventKind::PlayerHit), 0);
}

TEST(MatchPrecise, ASqueezedBallIsThrownUpInTheFifthStep) {
  Precise match;
  match.state.players[0].x = -18;
  match.state.players[1].x = 18;
  match.state.ballVx = match.state.ballVy = 0;
  match.state.ballFreezeTime = 1;
  const int64_t start = match.state.time;
  for (int i = 0; i < 5; ++i) {
    match.state.ballX = 0;
    match.state.ballY = -60;
    match.steps(1);
  }
  EXPECT_THAT(match.when(EventKind::BallReleased), ElementsAre(start + 20'000));
  EXPECT_EQ(match.state.ballY, 10);
}

TEST(MatchPrecise, ABombLeavesALowKickNoTimeToAim) {
  auto kicked = [](bool bomb) {
    Precise match;
    match.state.bombArmed = bomb;
    match.state.bombOwner = 1;
    match.state.bombFuse = 5;
    match.state.ballX = match.state.players[0].x + 35;
    match.state.ballY = -50;
    match.press(0, button::lowKick);
    match.steps(1);
    EXPECT_EQ(match.count(EventKind::BombExploded), bomb);
    return match.state.ballVy;
  };
  EXPECT_LT(kicked(false), 50);
  EXPECT_GT(kicked(true), 50);
}

TEST(MatchPrecise, APenaltyMayBeginInThePause) {
  for (bool precise : {false, true}) {
    Rules rules;
    rules.precise = precise;
    Played match(rules);
    match.state.players[0].penaltyDelay = 0.1;
    match.state.phase = Phase::Pause;
    match.state.phaseTime = 2;
    match.to(match.state.time + 200'000);
    EXPECT_EQ(match.count(EventKind::WastingPenalty, 0), precise);
  }
}

}  // namespace match
