#pragma once

#include "core/Words.h"

class ButtonImage;

class SpecialProductManager {
 public:
  static SpecialProductManager* getInstance();
  void getSpecialProductData(int reason);
};

class OfferManager {
 public:
  static OfferManager* getInstance();
  bool checkShowOffer();
  void isNewUser();
  void justLoggedIn();
  engine::Weak<ButtonImage> button;  // at the right end of the lobby's news strip
};

class BundleOfferManager {
 public:
  static BundleOfferManager* getInstance();
  bool checkShowOffer();
  void isNewUser();
};

class PopupSpecialBundle {
 public:
  static bool checkShowPopup();
};
