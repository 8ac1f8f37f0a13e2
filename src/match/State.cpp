#include "State.h"

#include <algorithm>

#include "Conditions.h"
#include "Math.h"
#include "Measures.h"

namespace match {

State initialState(const Rules& rules) {
  State state;
  state.ballY = kickOffY;
  state.phaseTime = double(rules.waitUs + rules.countdownUs) * 1e-6;
  state.clock = rules.length;
  state.rng = rules.seed;
  state.wasteZone = mm::nextRandom(state.rng) % wasteZones;
  for (PlayerState& player : state.players) player.goalArea = rules.goalArea;
  state.players[0].x = -startX - double(rules.extraWidth);
  state.players[1].x = startX + double(rules.extraWidth);
  return state;
}

bool lastGoal(const Rules& rules, const State& state) {
  const int32_t mostGoals = std::max(state.players[0].score, state.players[1].score);
  return state.golden || (rules.goalLimit > 0 && mostGoals >= rules.goalLimit);
}

double exactScale(const Rules& rules, const State& state, int player) {
  return double(rules.skills[player].scale) + (isSizedUp(state.players[player]) ? sizeUpGain : 0);
}

float playerScale(const Rules& rules, const State& state, int player) { return float(exactScale(rules, state, player)); }

float goalAreaY(const State& state, int player) { return barHeight(state.players[player].goalArea); }

bool canHitEachOther(const Rules& rules, const State& state) {
  const auto& [left, right] = state.players;
  if (isFrozen(left) || isFrozen(right) || left.y != groundY || right.y != groundY) return false;
  constexpr double usualReach = 40;
  const double reach = (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * usualReach * 0.5;
  return right.x > left.x && right.x - left.x < reach;
}

int clockSeconds(const State& state) {
  if (state.golden) return 255;
  const double clock = std::clamp(state.clock, 0.0, 1e9);
  const int whole = int(clock);
  return clock > whole ? whole + 1 : whole;
}

int countdownDigit(const Rules& rules, const State& state) {
  constexpr int firstDigit = 3;
  if (state.phase == Phase::Waiting) return firstDigit;
  if (state.phase != Phase::Countdown) return 0;
  const double passed = double(rules.countdownUs) * 1e-6 - state.phaseTime;
  return firstDigit - int(std::clamp(passed, 0.0, double(firstDigit)));
}

}  // namespace match
