#pragma once

#include <functional>

#include "core/Words.h"

// A value from 0 to 1, set by a knob on a track.
class SliderBar : public Node {
 public:
  using Callback = std::function<void(float)>;
  SliderBar(float width, float height);
  void setPriority(int priority) { touchLevel(priority); }
  void setValue(float v);
  float value() const { return value_; }
  void onChanged(Callback fn) { changed_ = std::move(fn); }    // by a finger
  void onReleased(Callback fn) { released_ = std::move(fn); }  // also if nothing changed

 private:
  bool began(const Touch& touch);
  void dragTo(const Touch& touch);

  float barWidth_;
  float barHeight_;
  float value_ = 0;
  Sprite *fill_ = nullptr, *knob_ = nullptr;
  Callback changed_, released_;
};
