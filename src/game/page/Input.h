#pragma once

#include <cstdint>

#include "match/Measures.h"

// The five controls, numbered as the first five key actions are.
enum class Button { left = 1, right, jump, kick, lowKick };
inline constexpr Button allButtons[]{Button::left, Button::right, Button::jump, Button::kick, Button::lowKick};

// What one figure is told to do. Left and right are held; the others stay set until the match has used them.
struct Input {
  float frameTime = 0;
  bool left = false, right = false, kick = false, kick2 = false, jump = false;

  uint8_t getByte() const { return uint8_t(left | right << 1 | jump << 2 | kick << 3 | kick2 << 4); }
  float getSpeed() const {
    constexpr float running = match::walkSpeed;
    if (left) return -running;
    return right ? running : 0;
  }
  bool isMoving() const { return left || right; }
  bool isKicking() const { return kick || kick2; }
  void resetMovement() { left = right = jump = false; }
  void reset() { *this = {.frameTime = frameTime}; }
  Input copy() const { return *this; }
};
