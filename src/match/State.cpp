#include "State.h"

#include <algorithm>

#include "Math.h"

namespace match {

State initialState(const Rules& rules) {
  State state;
  state.ballY = 100;
  state.phaseTime = double(rules.waitUs + rules.countdownUs) * 1e-6;
  state.clock = rules.length;
  state.rng = rules.seed;
  state.wasteZone = mm::nextRandom(state.rng) % 61;
  for (PlayerState& player : state.players) player.goalArea = rules.goalArea;
  state.players[0].x = -150 - double(rules.extraWidth);
  state.players[1].x = 150 + double(rules.extraWidth);
  return state;
}

bool lastGoal(const Rules& rules, const State& state) {
  return state.golden || (rules.goalLimit > 0 && std::max(state.players[0].score, state.players[1].score) >= rules.goalLimit);
}

double exactScale(const Rules& rules, const State& state, int player) {
  return double(rules.skills[player].scale) + (state.players[player].sizeUpTime > 0 ? 1.5 : 0);
}

float playerScale(const Rules& rules, const State& state, int player) { return float(exactScale(rules, state, player)); }

float goalAreaY(const State& state, int player) { return state.players[player].goalArea * 120 - 83; }

bool canHitEachOther(const Rules& rules, const State& state) {
  const auto& [left, right] = state.players;
  if (left.frozenTime > 0 || right.frozenTime > 0 || left.y != groundY || right.y != groundY) return false;
  return right.x > left.x && right.x - left.x < (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * 40 * 0.5;
}

int clockSeconds(const State& state) {
  if (state.golden) return 255;
  const double clock = std::clamp(state.clock, 0.0, 1e9);
  const int whole = int(clock);
  return clock > whole ? whole + 1 : whole;
}

int countdownDigit(const Rules& rules, const State& state) {
  if (state.phase == Phase::Waiting) return 3;
  if (state.phase != Phase::Countdown) return 0;
  return 3 - int(std::clamp(double(rules.countdownUs) * 1e-6 - state.phaseTime, 0.0, 3.0));
}

}  // namespace match
