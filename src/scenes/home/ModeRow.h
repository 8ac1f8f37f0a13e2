// The row of large cards along the foot of the home page, which a finger slides. Its place is measured from the frame's lower left corner.
#pragma once

#include <map>

#include "Modes.h"
#include "ui/lists/SlideAxis.h"

class Badge;
class ButtonImage;

class ModeRow : public SlideStrip {
 public:
  ModeRow();
  static bool inBand(Vec2 screen) { return screen.y < .3_h; }
  Badge* badge(Mode mode) const;  // null where a card has none

 private:
  ButtonImage* addCard(ModeEntry entry);

  std::map<Mode, Badge*> badges_;
  ButtonImage* bundle_ = nullptr;
};
