// The feast's bundle: diamonds, gold, an outfit with a fourth power, and no more advertisements.
#pragma once

#include "ui/PopupBase.h"

class PopupSpecialBundle : public OnlyPopup<PopupSpecialBundle> {
 public:
  static bool setPriceDataForUser();  // whether it is on offer; then `openPopup<PopupSpecialBundle>()` may follow
  static bool checkShowPopup();       // opens it on the home page every few days

 private:
  void build() override;
};
