#pragma once

#include "core/Words.h"
#include "engine/Shapes.h"
#include "ui/popups/PopupBase.h"

// The frame-rate limit, the frame counter, and the switch to smaller pictures.
class PopupFrameRate : public PopupBase {
 public:
  void setValue(int fps, bool store);
  int valueAt(float x) const;

 private:
  void build() override;
  void addCheckbox();
  void addButtons();
  void drawSlider();
  void drawCheckbox();
  bool touchBegan(Vec2 at);
  void touchEnded();

  int value = 120;
  const float sliderLeft = -120_u, sliderRight = 120_u, sliderY = 15_u;
  const float knobRadius = 13_u, stepButtonRadius = 14_u, checkboxHalfSize = 9_u;
  const Vec2 minusCentre{sliderLeft - 30_u, sliderY}, plusCentre{sliderRight + 30_u, sliderY};
  Vec2 checkboxCentre{};
  float checkboxHitRight = 0;
  bool dragging = false;
  engine::Shapes *sliderNode = nullptr, *checkboxNode = nullptr;
  Label* valueLabel = nullptr;
};
