// Congratulates on a whole cup and names its reward.
#pragma once

#include "ui/popups/PopupBase.h"

class PopupCupWon : public PopupBase {
 public:
  void setUp(int cup);

 private:
  void build() override;
  int cup_ = 0;
};
