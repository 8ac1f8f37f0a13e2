#pragma once

#include "core/Words.h"

class ButtonImage;

// In the order of their catalogues.
enum class Booster { doubleGold, doubleFans, doublePoints, combinedTicket, extraPower };
enum class StadiumItem { drums, torches, flags, banners, nameTag, jersey, bundle };

class SpecialProductManager {
 public:
  static SpecialProductManager* getInstance();
  void loggedOut();
  void getSpecialProductData(bool force);
  void onDataReceived(Alive::Token owner, Fn fn);
  double getX2TimeLeft(Booster booster) const;  // seconds; 0 when it doesn't run
  double getStadiumTimeLeft(StadiumItem item) const;
  bool isStadiumPermanent(StadiumItem item) const;
  int getStadiumColor() const;
};

class OfferManager {
 public:
  static OfferManager* getInstance();
  void clearData();
  bool checkShowOffer();
  void isNewUser();
  void justLoggedIn();
  void didSpendMoney();
  engine::Weak<ButtonImage> button;  // at the right end of the lobby's news strip
};

class BundleOfferManager {
 public:
  static BundleOfferManager* getInstance();
  void clearData();
  bool checkShowOffer();
  void isNewUser();
  void clearRichnessData();
  engine::Weak<ButtonImage> button;  // in a corner of the page, and gone with it
};

class PopupSpecialBundle {
 public:
  static bool checkShowPopup();
};
