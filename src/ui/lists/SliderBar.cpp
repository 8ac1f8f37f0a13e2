#include "SliderBar.h"

#include <algorithm>
#include <cmath>

#include "ui/Make.h"

using namespace engine;

SliderBar::SliderBar(float width, float height) : barWidth_(width), barHeight_(height) {
  auto* track = add<Sprite>({.width = width, .height = height}, "empty.png");
  track->tint({0, 0, 0});
  track->opacity(120);
  fill_ = add<Sprite>({.at = {-width / 2, 0}, .anchor = corner::left}, "empty.png");
  fill_->tint(ink::gold);
  knob_ = add<Sprite>({.height = 2.4f * height}, "game/atlas.png", Rect{81, 327, 50, 50});
  setValue(0);
  onTouch({.began = [this](const Touch& t) { return began(t); },
           .moved = [this](const Touch& t) { dragTo(t); },
           .ended =
               [this](const Touch& t) {
                 dragTo(t);
                 fire(released_, value_);
               },
           .swallow = true});
}

void SliderBar::setValue(float v) {
  value_ = std::clamp(v, 0.f, 1.f);
  fill_->visible(value_ > 0);
  fill_->stretch(std::max(value_, .001f) * barWidth_, barHeight_);
  knob_->pos({(value_ - .5f) * barWidth_, 0});
}

bool SliderBar::began(const Touch& touch) {
  const Vec2 p = touch.in(*this);
  const float grip = knob_->box().h / 2;
  if (std::abs(p.x) > barWidth_ / 2 + grip || std::abs(p.y) > 1.3f * grip) return false;
  dragTo(touch);
  return true;
}

void SliderBar::dragTo(const Touch& touch) {
  const float before = value_;
  setValue(touch.in(*this).x / barWidth_ + .5f);
  if (value_ != before) fire(changed_, value_);
}
