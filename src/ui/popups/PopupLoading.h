#pragma once

#include "PopupBase.h"

// The busy indicator over everything. Code asks for it through `Busy`. It takes all touches at once, but shows only after a moment.
class PopupLoading : public PopupBase {
 public:
  PopupLoading* setUp();
  static float getRotation();  // other spinners turn in step with it

 protected:
  void build() override;
  void step(float dt) override;

 private:
  Sprite* spinner_ = nullptr;
};
