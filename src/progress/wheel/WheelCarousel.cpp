#include "WheelCarousel.h"

#include <algorithm>
#include <cmath>

#include "core/AudioManager.h"
#include "ui/Make.h"

using namespace engine;

WheelCarousel::WheelCarousel(const WheelPrizes& free, const WheelPrizes& special, bool specialFirst)
    : specialInFront(specialFirst), free_(addSeat(false, free)), special_(addSeat(true, special)) {
  if (specialFirst)
    free_.x = -.5_w;
  else
    special_.x = .5_w;
  const auto began = [this](const Touch&) {
    if (zoomed_ || swiping_) return false;
    swipeOffset_ = swipeTravel_ = 0;
    swiping_ = true;
    return true;
  };
  onTouch({.began = began,
           .moved = [this](const Touch& touch) { slide(touch.at.x - touch.before.x); },
           .ended = [this](const Touch&) { endSlide(); },
           .cancelled = [this](const Touch&) { swiping_ = false; }});
}

WheelCarousel::Seat WheelCarousel::addSeat(bool special, const WheelPrizes& prizes) {
  ButtonImage* button = addButton(this, {.width = .8_h, .height = .8_h, .name = special ? "specialWheel" : "freeWheel"}, "nothing.png", {});
  button->pressScale = .925f;
  button->onPressFilter([this](ButtonImage*) { return !zoomed_; });
  button->onTap([this, special](ButtonImage* tapped) {
    if (specialInFront == special) return fire(frontTapped);
    specialInFront = special;
    if (tapped->noTapSound) sound("but2.wav");
  });
  return {button, button->holder->add<FortuneWheel>(special, prizes)};
}

void WheelCarousel::muteFreeWheelTap() { free_.button->noTapSound = true; }

void WheelCarousel::slide(float dx) {
  swipeTravel_ += std::abs(dx);
  swipeOffset_ += dx / 2;
  if (!isSwipe()) return;
  free_.button->cancelTouch();
  special_.button->cancelTouch();
}

void WheelCarousel::endSlide() {
  swiping_ = false;
  const float middle = (free_.x + special_.x) / 2;
  const bool farEnough = specialInFront ? middle > -.25_h : middle < .25_h;
  if (zoomed_ || !isSwipe() || !farEnough) return;
  sound("kix.wav");
  specialInFront = !specialInFront;
}

void WheelCarousel::step(float k) {
  if (swiping_ && !zoomed_) {
    const float shift = std::clamp(spend(swipeOffset_, .5f, k), std::min(0.f, -.6_w - free_.x), std::max(0.f, .6_w - special_.x));
    free_.x += shift;
    special_.x += shift;
  } else {
    approach(free_.x, specialInFront ? -.5_w : 0, .75f, k);
    approach(special_.x, specialInFront ? 0 : .5_w, .75f, k);
  }
  for (const Seat* seat : {&free_, &special_}) {
    if (!zoomed_) seat->wheel->motion.turnBy(.25f * k, k);
    seat->wheel->showMotion();
    place(*seat);
  }
}

// The further from the middle, the smaller and lower.
void WheelCarousel::place(const Seat& seat) {
  const float s = getSceneScale();
  const float away = std::abs(seat.x) / .5_w;
  seat.button->scale(std::max(.1f, 1.2f - .6f * away / (s * s)));
  seat.button->pos({seat.x, -(.45_h + (1 - s) * .5_h) * away});
}

void WheelCarousel::zoom() {
  zoomed_ = true;
  front().run(moveTo({0, -.075_h}, .25f, ease::out(3)));
  front().selected();
  const Seat other = specialInFront ? free_ : special_;
  other.wheel->run(sequence(moveTo({specialInFront ? -.5_h : .5_h, 0}, .15f), call([other] { other.button->visible(false); })));
}
