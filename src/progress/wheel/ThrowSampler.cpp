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
  const float turn = samples_.back().turn + step;
  lastAngle_ = angle;
  constexpr size_t mostSamples = 16;
  if (samples_.back().time == now) samples_.pop_back();
  if (samples_.size() == mostSamples) samples_.pop_front();
  samples_.push_back({now, turn});
  return step;
}

float ThrowSampler::speed() const {
  const Sample last = samples_.back();
  Sample from = samples_.front();
  for (const Sample& sample : samples_)
    if (last.time - sample.time >= 1 / 30.) from = sample;
  if (last.time <= from.time) return 0;
  const float speed = 2 * (last.turn - from.turn) / float(60 * (last.time - from.time));
  return std::abs(speed) <= weakestThrow ? speed : std::copysign(std::clamp(std::abs(speed), 2.f, 16.f), speed);
}
