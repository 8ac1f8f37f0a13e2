#pragma once

#include <string>

#include "core/Words.h"

class RewardedVideoManager {
 public:
  static RewardedVideoManager* getInstance();
  void fetchData(Fn done);
};

class AdManager {
 public:
  static AdManager* getInstance();
  void setNotPurchasedRemoveAds();
  void initAdvertisement(bool inEurope, bool consentGranted);
  void showAdvertisement(bool rewarded, Fn dismissed);
  void advertisementDismissed();
  void offerwallCallback(bool, int, const std::string&);
  void clearCallback();
  bool checkShowNativeAdMenu();
  bool isPurchasedRemoveAds() const;
  void setPurchasedRemoveAds();
  bool canShowExtremeAds();
  bool checkShowNativeAdGameStart();
  void checkShowNativeAdGameEnd();
};

// An advertisement behind the overlay, with the music hushed; `then` runs once, however it ends.
void adBreak(Alive::Token owner, bool rewarded, Fn then);
