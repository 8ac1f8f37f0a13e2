#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/Words.h"

class ButtonImage;
class PopupBase;

void startStore();  // at launch: hears pushes, and resets what belongs to the account when that ends

class Store {
 public:
  static Ref<Node> createScene();
};

PopupBase* openMarket();  // gold for money
void openNotEnoughCurrency(int missing, bool diamonds = false);

// The catalogue of what a player can wear, and what of it is new to this one.
class QXAssetManager {
 public:
  static QXAssetManager* getInstance();
  void fetchStoreData(std::function<void(bool inProgress, float percent)> progress = {});
  void countryChanged();  // other items, other discounts
  bool isHiddenItem(std::string kind, int id) const;
  std::map<std::string, std::vector<int>> newItems;
};

class StoreDiscountManager {
 public:
  static StoreDiscountManager* getInstance();
  bool skipNextNotice = false;  // the next list of discounts is no news
};

class IAPManager {
 public:
  static IAPManager* getInstance();
  static std::string getDiamondPacketId(int index, int kind);
  void setDiamondPacketData(int index, int diamonds);
  void setGoldPacketData(int index, int gold, int diamonds);
  void purchaseConcluded(const std::string& product, int state, const std::string& signature, const std::string& signedData);
};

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

class RewardedVideoManager {
 public:
  static RewardedVideoManager* getInstance();
  void fetchData(Fn done);
};

class AdManager {
 public:
  static AdManager* getInstance();
  void initAdvertisement(bool inEurope, bool consentGranted);
  void showAdvertisement(bool rewarded, Fn dismissed);
  void advertisementDismissed();
  void offerwallCallback(bool, int, const std::string&);
  void clearCallback();
  bool checkShowNativeAdMenu();
  bool isPurchasedRemoveAds() const;
};
