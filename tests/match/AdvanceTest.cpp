#include "match/Advance.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Played.h"

namespace match {

using testing::ElementsAre;

TEST(MatchStep, NobodyPlays) {
  Rules rules;
  State state = initialState(rules);
  std::vector<Event> events;
  advance(state, rules, {}, 200'000'000, &events);
  EXPECT_EQ(state.phase, Phase::Over);
  EXPECT_EQ(state.rng, 2657092299u);
  EXPECT_EQ(events.front(), (Event{7'000'140, EventKind::MatchStarted}));
  EXPECT_EQ(events[1], (Event{8'066'828, EventKind::BallFloor}));
  EXPECT_EQ(events.back(), (Event{97'018'607, EventKind::MatchOver}));
  for (int8_t p : {0, 1}) {
    auto first = [&](EventKind kind) {
      return std::find_if(events.begin(), events.end(), [&](const Event& e) { return e.kind == kind && e.player == p; })->time;
    };
    EXPECT_EQ(first(EventKind::WastingWarning), 13'016'927);
    EXPECT_EQ(first(EventKind::WastingCard), 17'017'007);
    EXPECT_EQ(first(EventKind::WastingPenalty), 18'500'370);
  }
}

TEST(MatchStep, AKickBecomesAGoal) {
  Played match;
  match.inputs[0] = {{7'200'000, button::right, 0}, {7'900'000, 0, 0}, {7'966'668, 0, button::highKick}};
  match.to(7'966'826);
  EXPECT_THAT(match.when(EventKind::BallTouched, 0), ElementsAre(7'966'826));
  EXPECT_EQ(match.state.ballVx, 11.03405320211996);
  EXPECT_EQ(match.state.ballVy, 4.716955578843866);
  match.to(10'583'545);
  EXPECT_THAT(match.when(EventKind::Goal, 0), ElementsAre(8'583'505));
  EXPECT_THAT(match.when(EventKind::Kickoff), ElementsAre(10'583'545));
  EXPECT_EQ(match.state.ballVx, 3.085);
  EXPECT_EQ(match.state.rng, 2647435461u);
}

TEST(MatchStep, OnlyWholeSteps) {
  const Rules rules;
  State state = initialState(rules);
  advance(state, rules, {}, 16'666, nullptr);
  EXPECT_EQ(state.time, 0);
  advance(state, rules, {}, 2 * 16'667 - 1, nullptr);
  EXPECT_EQ(state.time, 16'667);
  state.time = INT64_MAX - 5;
  advance(state, rules, {}, INT64_MAX, nullptr);
  EXPECT_EQ(state.time, INT64_MAX - 5);
}

TEST(MatchStep, OnADrawPlayer0GoesFirst) {
  Played match;
  match.use(1, Item::ExplodeBall);
  match.use(0, Item::ExplodeBall);
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::ItemUsed, 0), 1);
  EXPECT_EQ(match.count(EventKind::ItemRefused, 1), 1);
  EXPECT_EQ(match.state.bombOwner, 0u);
}

TEST(MatchStep, JumpsInTheAir) {
  Played match;
  const PlayerState& player = match.state.players[0];
  match.press(0, button::jump);
  match.steps(5);
  match.press(0, button::jump);
  match.steps(1);
  EXPECT_FALSE(player.jumpQueued) << "pressed while rising";
  while (player.vy >= -4) match.steps(1);
  match.press(0, button::jump);
  while (player.y > -45) match.steps(1);
  EXPECT_EQ(player.vy, 6) << "pressed while falling";
  match.steps(1);
  EXPECT_EQ(player.y, -39);
}

TEST(MatchStep, WhoIsFrozenInTheAirHangsThere) {
  Played match;
  match.press(0, button::jump);
  match.steps(5);
  match.use(1, Item::Freeze);
  match.steps(1);
  const double height = match.state.players[0].y;
  EXPECT_GT(height, -45);
  match.steps(598);
  EXPECT_EQ(match.state.players[0].y, height);
  match.steps(60);
  EXPECT_EQ(match.state.players[0].y, -45);
}

TEST(MatchStep, TheIceBreaks) {
  Played match;
  PlayerState& player = match.state.players[0];
  match.use(1, Item::Freeze);
  match.steps(1);
  const int kicks = player.breakKicks;
  EXPECT_TRUE(kicks >= 10 && kicks <= 15);
  for (int i = 0; i < kicks; ++i) {
    EXPECT_GT(player.frozenTime, 0);
    match.press(0, button::lowKick);
    match.steps(30);
  }
  EXPECT_EQ(player.frozenTime, 0);
  EXPECT_EQ(match.count(EventKind::FreezeKick, 0), kicks);
  EXPECT_EQ(match.count(EventKind::EffectEnded, 0), 1);

  for (Item way : {Item::PlayerUp, Item::Clone}) {
    match.use(1, Item::Freeze);
    match.steps(1);
    match.use(0, way);
    match.steps(1);
    EXPECT_EQ(player.frozenTime, 0) << int(way);
  }
}

TEST(MatchStep, RefusedItems) {
  Rules rules;
  rules.timed = false;
  Played match(rules);
  match.use(0, Item::PlusTime);
  match.use(0, Item(200));
  match.state.phase = Phase::Pause;
  match.state.phaseTime = 2;
  match.use(1, Item::Clone);
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::ItemRefused), 3);
  EXPECT_EQ(match.count(EventKind::ItemUsed), 0);
}

TEST(MatchStep, TheLastGoal) {
  Rules rules;
  rules.goalLimit = 1;
  Played match(rules);
  match.state.ballX = -230;
  match.state.ballY = 0;
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::Goal, 1), 1);
  EXPECT_EQ(match.state.clock, 0);
  EXPECT_EQ(match.state.lastGoalSide, 1);
  match.steps(119);
  EXPECT_EQ(match.state.phase, Phase::Pause);
  match.steps(1);
  EXPECT_EQ(match.state.phase, Phase::Over);
  EXPECT_EQ(match.count(EventKind::Kickoff), 0);
}

TEST(MatchStep, GoldenGoal) {
  Rules rules;
  rules.goldenGoal = true;
  Played match(rules);
  match.state.clock = 0;
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::GoldenGoal), 1);
  EXPECT_EQ(match.state.clock, 10000);
  EXPECT_TRUE(lastGoal(rules, match.state));
  match.state.golden = false;
  match.state.players[0].score = 1;
  match.state.clock = 0;
  match.steps(1);
  EXPECT_EQ(match.state.phase, Phase::Over);
}

TEST(MatchStep, WallsOfTheGoalAndAboveIt) {
  for (auto [height, kept] : {std::pair{0, 0.4}, {100, 1.2}}) {
    Played match;
    match.state.phase = Phase::Pause;
    match.state.phaseTime = 2;
    match.state.ballX = 244;
    match.state.ballY = height;
    match.state.ballVx = 5;
    match.steps(1);
    EXPECT_EQ(match.state.ballVx, 5 * 0.9914936004303152 * -kept);
  }
}

TEST(MatchStep, ABallOnTheCrossbarRollsOff) {
  Played match;
  match.state.phase = Phase::Pause;
  match.state.phaseTime = 100;
  match.state.ballX = 215;
  match.state.ballY = 60;
  match.steps(1);
  for (int i = 0; i < 300; ++i) {
    match.steps(1);
    EXPECT_GT(match.state.ballY, 37) << "it rolls off to the middle, or stays up";
    if (match.state.ballX < 200) break;
  }
  EXPECT_GT(match.count(EventKind::BallCrossbar), 0);
}

TEST(MatchStep, ASqueezedBallIsThrownUp) {
  Played match;
  match.state.players[0].x = -18;
  match.state.players[1].x = 18;
  match.rules.bomb = true;  // no touch sets it off
  match.state.bombArmed = true;
  match.state.bombFuse = 5;
  match.state.ballY = -58;
  match.state.stuckTime = 0.01;
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::BallReleased), 1);
  EXPECT_EQ(match.state.ballY, 10);
  EXPECT_EQ(match.state.ballVy, 5);
  EXPECT_EQ(match.count(EventKind::BombExploded), 1);
  EXPECT_EQ(match.count(EventKind::ComaStarted), 2);
}

TEST(MatchStep, ABombGoesOffAtTheOthersHead) {
  for (int owner : {0, 1}) {
    Played match;
    match.use(owner, Item::ExplodeBall);
    match.steps(1);
    match.state.ballX = match.state.players[1].x - 10;
    match.state.ballY = -10;
    match.state.ballVy = -3;
    match.steps(5);
    EXPECT_GT(match.count(EventKind::BallTouched, 1), 0);
    EXPECT_EQ(match.count(EventKind::BombExploded), owner == 0);
    EXPECT_EQ(match.state.players[1].comaTime > 0, owner == 0);
  }
}

TEST(MatchStep, AutomaticBombs) {
  Rules rules;
  rules.bomb = true;
  rules.bombMin = rules.bombMax = 5;
  Played match(rules);
  EXPECT_EQ(match.state.rng, initialState(rules).rng) << "a fixed fuse draws no number";
  match.steps(301);
  EXPECT_EQ(match.count(EventKind::BombExploded), 1);
  EXPECT_FALSE(match.state.bombArmed);
  match.steps(361);
  EXPECT_EQ(match.count(EventKind::BombArmed), 1);
  rules.bombMin = INT32_MIN;
  rules.bombMax = INT32_MAX;
  Played wild(rules);
  EXPECT_TRUE(wild.state.bombArmed) << "any fuse is possible, and none fails";
}

struct Close : Played {
  Close() {
    state.players[0].x = 0;
    state.players[1].x = 36;
    state.ballX = -100;
  }
};

TEST(MatchHits, AHeadButtAndASwing) {
  Close match;
  match.press(0, button::highKick);
  match.steps(6);
  EXPECT_EQ(match.events.back(), (Event{match.state.time, EventKind::PlayerHit, 0, 1}));
  EXPECT_NEAR(match.state.players[1].damage, 45, 1);
  match.state.players[1].hitCooldown = 0;
  match.press(0, button::lowKick);
  match.steps(5);
  EXPECT_EQ(match.events.back(), (Event{match.state.time, EventKind::PlayerHit, 0, 0}));
}

TEST(MatchHits, OnlyMoreThan100KnocksOut) {
  for (double before : {54.0, 56.0}) {
    Close match;
    match.press(0, button::highKick);
    match.steps(5);
    match.state.players[1].damage = before + 0.5;
    match.steps(1);
    EXPECT_EQ(match.state.players[1].comaTime > 0, before == 56) << before;
  }
}

TEST(MatchHits, AGrownPlayerFeelsNothing) {
  Close match;
  match.use(1, Item::PlayerUp);
  match.press(0, button::highKick);
  match.steps(6);
  EXPECT_EQ(match.count(EventKind::PlayerHit), 1);
  EXPECT_EQ(match.state.players[1].damage, 0);
}

TEST(MatchKicks, AKickWaitsForTheCooldown) {
  Played match;
  PlayerState& player = match.state.players[0];
  match.state.ballX = player.x + 30;
  match.state.ballY = -50;
  player.kickCooldown = 3;
  match.press(0, button::highKick);
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::BallTouched) + match.count(EventKind::KickMissed), 0);
  EXPECT_TRUE(player.kickHigh);
  match.steps(3);
  EXPECT_EQ(match.count(EventKind::BallTouched, 0) + match.count(EventKind::KickMissed, 0), 1);
  EXPECT_FALSE(player.kickHigh);
}

TEST(MatchKicks, HighLowAndPowershot) {
  auto kicked = [](uint8_t actions, bool power) {
    Played match;
    match.state.players[0].powershot = power;
    match.state.ballX = match.state.players[0].x + 35;
    match.state.ballY = -50;
    match.press(0, actions);
    match.steps(1);
    EXPECT_EQ(match.state.fireball, power);
    return match.state;
  };
  const uint8_t both = button::highKick | button::lowKick;
  const State high = kicked(button::highKick, false), low = kicked(button::lowKick, false);
  EXPECT_GT(high.ballVy, 1);
  EXPECT_LE(low.ballVy, 1);
  EXPECT_EQ(kicked(both, false).ballVy, low.ballVy);
  const State power = kicked(button::highKick, true);
  EXPECT_NEAR(power.ballVx * power.ballVx + power.ballVy * power.ballVy, 400, 1e-9);
  EXPECT_EQ(kicked(both, true).ballVy, power.ballVy);
}

TEST(MatchKicks, BehindTheBackMisses) {
  Played match;
  match.state.ballX = match.state.players[0].x - 5;
  match.state.ballY = -45;
  match.press(0, button::highKick);
  match.steps(1);
  EXPECT_EQ(match.count(EventKind::KickMissed, 0), 1);
  EXPECT_EQ(match.count(EventKind::BallTouched, 0), 0) << "no header in the same turn";
}

TEST(MatchKicks, ACloneGuardsTheGoal) {
  for (bool clone : {false, true}) {
    Played match;
    if (clone) match.use(1, Item::Clone);
    match.state.players[1].x = 0;
    match.state.ballX = 190;
    match.state.ballY = 0;
    match.state.ballVx = 8;
    match.steps(10);
    EXPECT_EQ(match.count(EventKind::Goal), !clone);
    EXPECT_EQ(match.count(EventKind::BallTouched, 1) > 0, clone);
  }
}

}  // namespace match
