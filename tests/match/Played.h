#pragma once

#include <vector>

#include "match/Advance.h"

namespace match {

// A match that a test plays. It starts where the countdown has just ended.
struct Played {
  explicit Played(const Rules& rules = {}) : rules(rules), state(initialState(rules)) {
    to(rules.waitUs + rules.countdownUs + stepUs(rules));
    events.clear();
  }
  void to(int64_t time) { advance(state, rules, {{&inputs[0], &inputs[1]}}, time, &events); }
  void steps(int n) { to(state.time + n * stepUs(rules)); }
  // Takes effect in the next step. The buttons stay held.
  void press(int p, uint8_t actions, uint8_t buttons = 0) { inputs[p].push_back({state.time, buttons, actions}); }
  void use(int p, Item item) { inputs[p].push_back({state.time, 0, 0, item}); }
  // When the events of a kind happened; player -2 means anybody.
  std::vector<int64_t> when(EventKind kind, int player = -2) const {
    std::vector<int64_t> times;
    for (const Event& e : events) {
      if (e.kind == kind && (player == -2 || e.player == player)) times.push_back(e.time);
    }
    return times;
  }
  int count(EventKind kind, int player = -2) const { return int(when(kind, player).size()); }

  Rules rules;
  State state;
  std::vector<InputEvent> inputs[2];
  std::vector<Event> events;
};

}  // namespace match
