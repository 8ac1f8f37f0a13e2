// When the computer opponent uses a super power. A weak one uses its stock in order. A strong one answers the human's powers with
// counters from a list of its own. Each counter costs it the first power of its stock, whichever that is.
#pragma once

#include <vector>

#include "BotView.h"

class BotPowers {
 public:
  BotPowers(const BotView& view, BotItems& items) : view_(view), items_(items) {}
  void chooseCounterItems();  // whenever the strength is set
  void dropPending() { itemDelay = 0; }
  void step(float f, bool busyWithBall);  // while the ball is in play

  bool canUseCounterItem(match::Item power) const;
  bool inItemUsablePosition() const;  // depends on chance, too, so it is rarely true

 private:
  bool counter();  // true: it has found something to answer
  void spendSpareCounter();
  void playStock();
  void takeCounter(match::Item power, bool atOnce);
  void useNow();

  const BotView& view_;
  BotItems& items_;
  bool countersOn = false;
  std::vector<match::Item> counterItems, usedCounters;
  float itemDelay = 0;  // steps until the chosen power is used
};
