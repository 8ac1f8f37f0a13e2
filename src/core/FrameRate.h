#pragma once

// The stored frame-rate limit, and the counter in the corner.
class FrameRate {
 public:
  static constexpr int lowest = 10;
  static constexpr int highest = 500;

  static int get();
  static void set(int fps);
  static void apply();
  static bool counterShown();
  static void showCounter(bool shown);

  // For a text that is placed beside the counter.
  static float counterLeft();
  static float counterTop();
  static float counterTextSize();

 private:
  static void applyCounter();
};
