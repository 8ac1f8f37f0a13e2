// Shows the player's bundle when it is due, and keeps it in the lower left corner until it is bought or runs out.
#pragma once

#include "core/Words.h"

class ButtonImage;

class BundleOfferManager {
 public:
  static BundleOfferManager* getInstance();
  bool checkShowOffer();  // true: its popup is about to open

  void isNewUser();
  void clearRichnessData();                       // the player has paid for something: the level is asked anew, the offer replaced
  void clearData();                               // keeps only that all bundles were bought
  void bundleBought(const std::string& product);  // whenever the server confirms it, which may be a launch later

  bool postponeOffer = false;  // a sale has come first in this check
  engine::Weak<ButtonImage> minimizedOfferButton;

 private:
  BundleOfferManager();
  bool arrangeShowOffer();
  void fetchInformationFromServer();
  void createOfferForUser();
  void cancelOffer();  // keeps level and counts
  void dropContents();
  bool showOffer();
  bool showBundleOfferPopup(bool fromCorner);
  void showMinimizedOffer();
};
