// Shows what a completed event has paid.
#pragma once

#include "progress/prizes/PrizeNode.h"
#include "ui/popups/PopupBase.h"

class PopupEventShowReward : public PopupBase {
 public:
  void setUp(Prize prize);

 private:
  void build() override;

  Prize prize_;
};
