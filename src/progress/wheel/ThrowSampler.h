// Follows a finger around the hub and tells how hard it has thrown. Angles count counterclockwise.
#pragma once

#include <deque>

#include "engine/Types.h"

class ThrowSampler {
 public:
  static constexpr float weakestThrow = 1.5f;

  void begin(engine::Vec2 fromHub, double now);
  float moveTo(engine::Vec2 fromHub, double now);  // gives the angle since the last call
  void rest(double now);                           // call it in every frame, even if the finger doesn't move
  float speed() const;                             // for the wheel; beyond `weakestThrow` it is 2 to 16, or -2 to -16

 private:
  struct Sample {
    double time;
    float turn;
  };
  void sample(float turn, double now);

  std::deque<Sample> samples_;  // one for each frame
  float lastAngle_ = 0;
};
