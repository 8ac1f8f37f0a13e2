// The list of cups, one card each, and the way to the custom match.
#pragma once

#include <array>

#include "CupTable.h"
#include "store/offers/Api.h"
#include "ui/popups/PopupBase.h"

class CardRow;
class CupRoom;

class PopupCups : public PopupBase {
 public:
  PopupCups* setUp();

 private:
  void build() override;
  void step(float dt) override;
  void addButtons();
  void openPopupCupMatches(int cup);  // a tap on its card
  void completeCup(int cup);
  void askForEntrance(int cup, int price);
  void unlockCup(int cup);
  void openCup(int cup);

  FreeCorners corners_;  // for the info button
  CardRow* row_ = nullptr;
  std::array<CupRoom*, cupCount> tiles_{};
  float longPressFrames_ = 0;
};
