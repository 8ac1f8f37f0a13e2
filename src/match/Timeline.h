#pragma once

#include <deque>

#include "Contact.h"
#include "State.h"

namespace match {

// What a client shows: players 0 and 1, the ball, and the players' clones.
namespace body {
inline constexpr int ball = 2, clone = 3, count = 5;
}

// A client's prediction of the match: states one step apart, from one that the host has confirmed to the end of the present step.
class Timeline {
 public:
  explicit Timeline(const Rules& rules = {}) : rules_(rules), step_(stepUs(rules)) {}

  void confirm(const State& state);
  int64_t confirmedTime() const { return history_.back().time; }
  int64_t builtOn() const { return builtOn_; }  // the confirmed time at the last rebuild

  void rebuild(const Inputs& inputs, int64_t from, int64_t until);  // begins at the latest confirmed state that isn't after `from`
  void extend(const Inputs& inputs, int64_t until);
  void dropFrom(int64_t time);    // keeps at least one state
  void dropBefore(int64_t time);  // keeps at least two

  int64_t end() const { return states_.back().time; }
  const State& stateAt(int64_t time) const;
  Vec bodyAt(int64_t time, int body) const;  // interpolated between two states
  const std::vector<Event>& events() const { return events_; }

 private:
  void playOn(const Inputs& inputs);

  Rules rules_;
  int64_t step_;
  std::deque<State> history_;  // confirmed; empty only before the first `confirm`
  std::vector<State> states_;
  std::vector<Event> events_;
  int64_t builtOn_ = 0;
};

int64_t floorTo(int64_t time, int64_t step);  // rounds down to a multiple of `step`

}  // namespace match
