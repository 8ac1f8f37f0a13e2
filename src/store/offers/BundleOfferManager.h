// Shows the player's bundle when it is due, and keeps it in the lower left corner until it is bought or runs out.
#pragma once

#include "core/Words.h"

class ButtonImage;
struct BundleSchedule;

class BundleOfferManager {
 public:
  static BundleOfferManager* getInstance();
  bool checkShowOffer();  // true: its popup is about to open

  void isNewUser();
  void clearData();          // ends the offer, and forgets the player's level and refusals
  void clearRichnessData();  // call it after a payment, because another offer may suit the player now
  void bundleBought(const std::string& product);

  bool postponeOffer = false;  // the same check has just opened a sale
  engine::Weak<ButtonImage> minimizedOfferButton;

 private:
  BundleOfferManager();
  bool arrangeShowOffer();
  void fetchInformationFromServer();
  void createOfferForUser();
  void endOffer(void (BundleSchedule::*ending)());
  bool showOffer();
  bool showBundleOfferPopup(bool fromCorner);
  void showMinimizedOffer();
};
