// How a feast's bundle comes in piece by piece, and how it is bought.
#pragma once

#include <string>
#include <vector>

#include "ui/PopupBase.h"

struct FeastStage {
  std::string product;
  std::string congratulation;  // translated
  Sprite* background = nullptr;
  Sprite* title = nullptr;
  Label* description = nullptr;
  std::vector<Node*> tiles{};  // in the order in which they come
  std::vector<Node*> plusSigns{};
  std::vector<Node*> breathing{};

  // Heights on the background, in parts of its own.
  float oldPriceFrom = 0;
  float oldPriceTo = 0;
  float priceAt = 0;
  float oldPriceSize = 0;
  float priceSize = 0;

  Fn purchase(PopupBase* popup) const;
  void openingAnimation(PopupBase* popup) const;  // adds rays, prices and buttons
};

double feastSecondsLeft();
bool feastPopupIsDue();  // the feast's popups share one calendar
