// The feast's bundle: diamonds, gold, an outfit with a fourth power, and no more advertisements.
#pragma once

#include "FeastPopup.h"

class PopupSpecialBundle : public FeastPopup {
 public:
  PopupSpecialBundle();
  static bool setPriceDataForUser();  // whether it is on offer; then `openPopup<PopupSpecialBundle>()` may follow
  static bool checkShowPopup();       // opens it on the home page every few days

 private:
  void addBundle() override;
  void addHeading();
  void addRemainingTime();
  void addRibbon();
  void createItems();
  void spreadTiles();
  void addRemoveAdsNote();
};
