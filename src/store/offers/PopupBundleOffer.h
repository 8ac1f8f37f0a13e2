// Sells one bundle: four things, and the price beside what they are worth.
#pragma once

#include "BundleTable.h"
#include "engine/Clock.h"
#include "ui/popups/PopupBase.h"

struct BundleOffer {
  BundleDetail detail{};
  engine::Deadline end{};
  bool starterPack = false;
  bool playOpenSound = true;
};

class PopupBundleOffer : public OnlyPopup<PopupBundleOffer> {
 public:
  void setUp(BundleOffer offer) { offer_ = std::move(offer); }

 private:
  void build() override;
  void addHeading(float width);
  void addButtons();
  void addPrices();
  void createItems();
  void later();
  void purchasePacket();
  void startStorePurchase();
  void setPurchasing(bool purchasing);

  BundleOffer offer_;
  Label* timeLabel_ = nullptr;
  Node* rays_ = nullptr;
  float raysSpeed_ = 0;  // degrees a second
};
