#pragma once

#include <array>

#include "game/page/Api.h"

// Where the five match buttons stand along the lower edge: side by side, on the screen, in one of two orders.
// It keeps its own positions, so that the pictures' animations are never stored.
class ControlsLayout {
 public:
  struct Slot {
    Sprite* button = nullptr;
    std::string key{};
    float defaultX = 0, x = 0;
    float reachLeft = 0, reachRight = 0;  // of the picture, from x
    float minX = 0, maxX = 0;             // the range of x that leaves room for the other buttons
  };
  static constexpr int count = 5;

  ControlsLayout(const GameButtons& atDefaults, float screenLeft, float screenRight);
  void resetPositions();
  void reverse();  // swaps the two groups
  void loadPositions();
  void savePositions() const;

  void moveTo(const Sprite* button, float x);  // pushes its neighbours along
  float xOf(const Sprite* button) const { return slots_[placeOf(button)].x; }
  bool atDefaults() const;
  const std::array<Slot, count>& slots() const { return slots_; }  // from left to right

 private:
  int placeOf(const Sprite* button) const;
  float pitch(int place) const;  // the least distance to the next one
  void initBorders();
  void reorder();

  std::array<Slot, count> standard_{}, slots_{};
  float screenLeft_, screenRight_;
  float kickGap_ = 0;
  float moveGap_ = 0;
  float leftMargin_ = 0;
  bool reversed_ = false;
};
