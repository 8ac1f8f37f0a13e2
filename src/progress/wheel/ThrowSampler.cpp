#include "ThrowSampler.h"

#include <algorithm>
#include <cmath>

void ThrowSampler::begin(engine::Vec2 fromHub, double now) {
  lastAngle_ = -engine::heading(fromHub);
  samples_ = {{now, 0}};
}

float ThrowSampler::moveTo(engine::Vec2 fromHub, double now) {
  const float angle = -engine::heading(fromHub);
  const float step = std::remainder(angle - lastAngle_, 360.f);
  lastAngle_ = angle;
  sample(samples_.back().turn + step, now);
  return step;
}

void ThrowSampler::rest(double now) { sample(samples_.back().turn, now); }

void ThrowSampler::sample(float turn, double now) {
  constexpr size_t mostSamples = 16;
  if (samples_.back().time == now) samples_.pop_back();
  if (samples_.size() == mostSamples) samples_.pop_front();
  samples_.push_back({now, turn});
}

float ThrowSampler::speed() const {
  const Sample last = samples_.back();
  Sample from = samples_.front();
  // Measures over at least two frames, because at a low frame rate the finger is often gone one frame before its release is reported.
  for (size_t i = 0; i + 2 < samples_.size(); ++i)
    if (last.time - samples_[i].time >= 1 / 30.) from = samples_[i];
  if (last.time <= from.time) return 0;
  const float speed = 2 * (last.turn - from.turn) / float(60 * (last.time - from.time));
  return std::abs(speed) <= weakestThrow ? speed : std::copysign(std::clamp(std::abs(speed), 2.f, 16.f), speed);
}
