#include "match/State.h"

#include <gtest/gtest.h>

namespace match {

TEST(MatchState, Start) {
  Rules rules;
  rules.extraWidth = 20;
  for (uint32_t seed : {0, 1}) {
    rules.seed = seed;
    const State state = initialState(rules);
    EXPECT_EQ(state.rng, 270369u);
    EXPECT_EQ(state.wasteZone, 17u);
    EXPECT_EQ(state.players[0].x, -170);
    EXPECT_EQ(state.players[1].x, 170);
    EXPECT_EQ(state.phaseTime, 7);
  }
}

TEST(MatchState, WhoCanHitWhom) {
  const Rules rules;
  State state = initialState(rules);
  state.players[0].x = 0;
  state.players[1].x = 39;
  EXPECT_TRUE(canHitEachOther(rules, state));
  state.players[1].x = 40;
  EXPECT_FALSE(canHitEachOther(rules, state));
  state.players[1].sizeUpTime = 1;
  EXPECT_TRUE(canHitEachOther(rules, state));
  state.players[1].y = -44;
  EXPECT_FALSE(canHitEachOther(rules, state));
  state.players[1].y = -45;
  state.players[0].frozenTime = 1;
  EXPECT_FALSE(canHitEachOther(rules, state));
}

}  // namespace match
