#pragma once

#include <string>

#include "core/Words.h"

class PopupBase;

PopupBase* openMarket();  // gold for money
void openNotEnoughCurrency(int missing, bool diamonds = false);

class IAPManager {
 public:
  static IAPManager* getInstance();
  static std::string getDiamondPacketId(int index, int kind);
  void setDiamondPacketData(int index, int diamonds);
  void setGoldPacketData(int index, int gold, int diamonds);
  void purchaseConcluded(const std::string& product, int state, const std::string& signature, const std::string& signedData);
};
