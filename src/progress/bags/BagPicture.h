// The sack with its tag, wherever it stands. Its origin is where it touches the ground.
#pragma once

#include "BagClock.h"
#include "ui/ButtonImage.h"

class BagPicture : public ButtonImage {
 public:
  explicit BagPicture(float size);
  void showCount(const BagClock& clock);
  void arrive();  // falls from above
  void open();

  Label* label = nullptr;

 private:
  void show(const char* pose);

  float size_;
  Node* labelHolder_ = nullptr;
  Sprite* ball_ = nullptr;
};
