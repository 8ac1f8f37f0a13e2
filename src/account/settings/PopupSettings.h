#pragma once

#include <vector>

#include "core/Words.h"
#include "ui/popups/PopupBase.h"

class ButtonImageWithText;

// The hub: two rows of pictures, each of which opens the screen that does the work.
class PopupSettings : public PopupBase {
 public:
  void setUp();

 private:
  using Row = std::vector<ButtonImageWithText*>;

  void build() override;
  void step(float dt) override;
  ButtonImageWithText* addEntry(const char* caption, const char* picture, Fn tap);
  void layOut(const Row& top, const Row& bottom);
  void openSound();
  void changeServer();

  ButtonImageWithText* sound_ = nullptr;
  Sprite* needle_ = nullptr;
  float phase_ = 0;  // of the needle's swing, in frames
};
