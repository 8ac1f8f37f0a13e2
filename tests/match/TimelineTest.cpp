#include "match/Timeline.h"

#include <gtest/gtest.h>

#include "match/Played.h"

namespace match {

TEST(Timeline, BetweenTwoStates) {
  State state = Played().state;
  const int64_t start = state.time;
  Timeline timeline;
  timeline.confirm(state);
  state.time += 16'667;
  state.ballX = 100;  // too far for one step, so the ball jumps there
  state.players[0].x += 10;
  timeline.confirm(state);
  timeline.rebuild({}, start, state.time);
  EXPECT_EQ(timeline.bodyAt(start + 6667, body::ball).x, 0);
  EXPECT_EQ(timeline.bodyAt(start + 10'000, body::ball).x, 100);
  EXPECT_NEAR(timeline.bodyAt(start + 6667, 0).x, -146, 0.01);
  EXPECT_EQ(timeline.bodyAt(start - 1000, 0).x, -150);
  EXPECT_EQ(timeline.bodyAt(start + 99'000, 0).x, -140);
  EXPECT_EQ(timeline.stateAt(start - 40'000).time, start);
  EXPECT_EQ(timeline.stateAt(start + 99'000).time, state.time);
}

// A timeline that is extended with late inputs must be the same as one rebuilt with them.
TEST(Timeline, TakesInputsInLate) {
  Played match;
  const int64_t start = match.state.time;
  std::vector<InputEvent> inputs;
  Timeline timeline, fresh;
  timeline.confirm(match.state);
  fresh.confirm(match.state);
  timeline.rebuild({}, start, start + 300'000);
  inputs.push_back({start + 120'000, button::right, button::jump | button::highKick});
  timeline.dropFrom(start + 120'000);
  timeline.extend({{&inputs}}, start + 2'000'000);
  fresh.rebuild({{&inputs}}, start, start + 2'000'000);
  EXPECT_EQ(timeline.stateAt(start + 2'000'000), fresh.stateAt(start + 2'000'000));
  EXPECT_GT(fresh.events().size(), 2u);
  EXPECT_EQ(timeline.events(), fresh.events());
}

TEST(Timeline, EndsHoweverFarItIsAsked) {
  Timeline timeline;
  timeline.confirm(Played().state);
  timeline.rebuild({}, 0, INT64_MAX);
  timeline.extend({}, INT64_MAX);
  EXPECT_LT(timeline.end(), timeline.confirmedTime() + 5'100'000);
}

}  // namespace match
