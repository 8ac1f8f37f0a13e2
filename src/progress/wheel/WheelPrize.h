// What follows the stop: the prize grows, the week's bonus is added, and the player takes it.
#pragma once

#include "progress/prizes/PrizeNode.h"

class ButtonImage;
class FortuneWheelWeekNode;
class PopupBase;

class WheelPrize : public Node {
 public:
  struct Stage {
    PopupBase* popup;
    Box* dimLayer;
    FortuneWheelWeekNode* weekStrip;  // null: no bonus
  };
  WheelPrize(Stage stage, Prize prize, Fn collected);

  bool weekStripRaised = false;

 private:
  Action weekBonus();
  void addBonus();
  void collect();
  Vec2 flightTarget() const;

  Stage stage_;
  Prize prize_;
  Fn collected_;
  PrizeNode* item_ = nullptr;
  ButtonImage* button_ = nullptr;
};
