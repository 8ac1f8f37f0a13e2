#pragma once

#include "ButtonImageWithText.h"

// An icon with one of the player's balances. Whoever changes one calls `updateAll`.
class CurrencyBar : public Node {
 public:
  enum Type { Gold, Diamond, Fans };
  CurrencyBar* setup(float barHeight, Type type);
  void updateValue();
  static void updateAll();
  inline static engine::Signal<> balancesChanged;  // fired by `updateAll`; connect whatever else depends on them

  ButtonImageWithText* button = nullptr;

 private:
  Type type_ = Gold;
};
