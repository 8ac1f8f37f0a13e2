#include "Timeline.h"

#include <algorithm>
#include <cmath>

#include "Advance.h"

namespace match {
namespace {

constexpr int64_t remembered = 1'500'000;
constexpr int64_t farthestPrediction = 5'000'000;  // of what the host confirmed, wherever a clock may point
constexpr double teleport = 60;               // nothing moves as far in a step

Vec placeOf(const State& state, int body) {
  if (body == body::ball) return {state.ballX, state.ballY};
  const PlayerState& player = state.players[body % body::clone];
  return body < body::clone ? Vec{player.x, player.y} : Vec{player.cloneX, player.cloneY};
}

}  // namespace

int64_t floorTo(int64_t time, int64_t step) { return (time / step - (time % step < 0)) * step; }

void Timeline::confirm(const State& state) {
  // While the match stands still, the same moment comes again and again.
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
  return states_[size_t(std::clamp<int64_t>((time - states_.front().time) / step_, 0, int64_t(states_.size()) - 1))];
}

Vec Timeline::bodyAt(int64_t time, int body) const {
  if (states_.size() == 1) return placeOf(states_[0], body);
  const double steps = std::max(double(time - states_.front().time) / double(step_), 0.0);
  const size_t i = size_t(std::min(steps, double(states_.size() - 2)));
  const double part = std::min(steps - double(i), 1.0);
  const Vec a = placeOf(states_[i], body), b = placeOf(states_[i + 1], body);
  if (std::fabs(b.x - a.x) > teleport || std::fabs(b.y - a.y) > teleport) return part < 0.5 ? a : b;
  return {part * (b.x - a.x) + a.x, part * (b.y - a.y) + a.y};
}

}  // namespace match
