// The hand that shows what to do next on a form.
#pragma once

#include "core/Words.h"

class GuidingHand : public Sprite {
 public:
  enum Gesture { Tap, Scribble };
  GuidingHand();
  void showHandIcon(Vec2 target, Gesture gesture);  // glides there if it shows already
  void hideHandIcon();

 private:
  Action gestureAt(Vec2 target, Gesture gesture) const;
  float restingScale_ = 1;
};
