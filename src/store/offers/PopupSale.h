// Sells one diamond packet for less: for three minutes, or for some hours.
#pragma once

#include <string>

#include "SaleSchedule.h"
#include "ui/popups/PopupBase.h"

struct Sale {
  int packet = 0;
  SaleType type = SaleType::timed;
  double secondsLeft = 0;

  int variant() const;        // of the product that is sold
  std::string label() const;  // for analytics
};

class PopupSale : public PopupBase {
 public:
  void setUp(Sale sale);

 private:
  void build() override;
  void step(float dt) override;
  void addBadge();
  void addPacket();
  void addPrices();
  void showFlashTime();
  void purchasePacket();
  std::string product(int variant) const;

  Sale sale_;
  Label* titleLabel_ = nullptr;
  bool purchasing_ = false;
};
