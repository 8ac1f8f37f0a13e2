#include "Timeline.h"

#include <algorithm>
#include <cmath>

#include "Advance.h"

namespace match {
namespace {

constexpr int64_t remembered = 1'500'000;
constexpr int64_t farthestPrediction = 5'000'000;  // beyond the confirmed time, even if a clock is wrong
constexpr double teleport = 60;                    // nothing moves as far in a step

Vec placeOf(const State& state, int body) {
  if (body == body::ball) return {state.ballX, state.ballY};
  if (body < body::clone) return {state.players[body].x, state.players[body].y};
  const PlayerState& owner = state.players[body - body::clone];
  return {owner.cloneX, owner.cloneY};
}

}  // namespace

int64_t floorTo(int64_t time, int64_t step) {
  const int64_t towardsZero = time / step * step;
  return towardsZero > time ? towardsZero - step : towardsZero;
}

void Timeline::confirm(const State& state) {
  // Replaces a state of the same time, because that comes again and again while the match stands still.
  if (!history_.empty() && history_.back().time == state.time) history_.pop_back();
  history_.push_back(state);
  while (history_.front().time < state.time - remembered) history_.pop_front();
}

void Timeline::rebuild(const Inputs& inputs, int64_t from, int64_t until) {
  auto known = std::upper_bound(history_.begin(), history_.end(), from, [](int64_t time, const State& state) { return time < state.time; });
  if (known != history_.begin()) --known;
  states_.assign(1, *known);
  events_.clear();
  until = std::min(std::max(until, confirmedTime()), confirmedTime() + farthestPrediction);
  while (end() < until) {
    playOn(inputs);
    while (known != history_.end() && known->time < end()) ++known;
    if (known != history_.end() && known->time == end()) states_.back() = *known;  // the host is always right
  }
  builtOn_ = confirmedTime();
}

void Timeline::extend(const Inputs& inputs, int64_t until) {
  until = std::min(until, confirmedTime() + farthestPrediction);
  while (end() < until) playOn(inputs);
}

void Timeline::playOn(const Inputs& inputs) {
  states_.push_back(states_.back());
  advance(states_.back(), rules_, inputs, end() + step_, &events_);
}

void Timeline::dropFrom(int64_t time) {
  const int64_t cut = std::max(floorTo(time, step_), states_.front().time);
  while (end() > cut) states_.pop_back();
  std::erase_if(events_, [&](const Event& event) { return event.time > cut; });
}

void Timeline::dropBefore(int64_t time) {
  size_t dropped = 0;
  while (states_.size() - dropped > 2 && states_[dropped + 1].time < time) ++dropped;
  states_.erase(states_.begin(), states_.begin() + ptrdiff_t(dropped));
}

const State& Timeline::stateAt(int64_t time) const {
  const int64_t steps = (time - states_.front().time) / step_;
  const int64_t last = int64_t(states_.size()) - 1;
  return states_[size_t(std::clamp<int64_t>(steps, 0, last))];
}

Vec Timeline::bodyAt(int64_t time, int body) const {
  if (states_.size() == 1) return placeOf(states_[0], body);
  const double steps = std::max(double(time - states_.front().time) / double(step_), 0.0);
  const size_t i = size_t(std::min(steps, double(states_.size() - 2)));
  const double part = std::min(steps - double(i), 1.0);
  const Vec from = placeOf(states_[i], body);
  const Vec to = placeOf(states_[i + 1], body);
  const Vec way{to.x - from.x, to.y - from.y};
  if (std::fabs(way.x) > teleport || std::fabs(way.y) > teleport) return part < 0.5 ? from : to;
  return {part * way.x + from.x, part * way.y + from.y};
}

}  // namespace match
