#pragma once

// The stored frame-rate limit, and the counter in the corner.
class FrameRate {
 public:
  static int get();
  static void set(int fps);
  static void apply();
  static bool counterShown();
  static void showCounter(bool shown);
  static float counterLeft(), counterTop(), counterTextSize();  // for what stands beside it

 private:
  static void applyCounter();
};
