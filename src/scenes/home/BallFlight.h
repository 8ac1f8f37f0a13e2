// How the home page's ball moves. The ground is at y = 0; a speed of 1 is .005 of the frame's height per step.
#pragma once

#include "core/Words.h"

struct BallFlight {
  Vec2 at{};
  Vec2 speed{};
  float spin = 0;     // degrees
  bool live = false;  // it has come in: walls hold it, and tilting pushes it

  bool step(float k);    // true: it has bounced hard enough to be heard
  void rollTo(float x);  // left alone, it comes to rest there
  bool kick(Vec2 from);
  void tilt(float x);
  bool inAir() const { return at.y > .01_h; }
};
