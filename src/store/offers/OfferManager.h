// Shows the discounted diamond packet when its time has come, and keeps a running sale in the lower right corner.
#pragma once

#include "core/Words.h"

class ButtonImage;

class OfferManager {
 public:
  static OfferManager* getInstance();
  bool checkShowOffer();  // true: its popup is about to open

  void isNewUser();
  bool hasSpent() const;
  void didSpendMoney();
  void userDidPurchaseAnOffer();

  engine::Weak<ButtonImage> cornerBadge;

 private:
  OfferManager();
  void fetchSpending();
  void createNewOffer();
  void showOffer();
  void openSale(const struct Sale& sale, float cornerFrom);
  void addCornerBadge();
  void reopenSale();
};
