// The two wheels side by side: one is in front, and a slide or a tap brings the other there.
#pragma once

#include "FortuneWheel.h"

class ButtonImage;

class WheelCarousel : public Node {
 public:
  WheelCarousel(const WheelPrizes& free, const WheelPrizes& special, bool specialFirst);
  FortuneWheel& front() const { return *(specialInFront ? special_ : free_).wheel; }
  void step(float k);
  void zoom();  // only the front wheel stays in view
  void muteFreeWheelTap();

  bool specialInFront;
  Fn frontTapped;

 private:
  struct Seat {
    ButtonImage* button = nullptr;
    FortuneWheel* wheel = nullptr;
    float x = 0;
  };
  Seat addSeat(bool special, const WheelPrizes& prizes);
  void slide(float dx);
  void endSlide();
  bool isSwipe() const { return swipeTravel_ > .05_h; }  // and no tap any more
  void place(const Seat& seat);

  Seat free_;
  Seat special_;
  bool zoomed_ = false;
  bool swiping_ = false;
  float swipeOffset_ = 0;  // not applied yet
  float swipeTravel_ = 0;
};
