// The one gate to the activity's advertisements: whether one may be shown, and what follows it.
#pragma once

#include <string>

#include "core/Words.h"
#include "engine/Clock.h"

class AdManager {
 public:
  static AdManager* getInstance();
  void init();  // at launch
  void initAdvertisement(bool inEurope, bool consentGranted);

  bool wouldShow(bool rewarded) const;
  // `done` runs on a later frame, also when nothing is shown or the activity never reports back. Screens use `adBreak`.
  void showAdvertisement(bool rewarded, Fn done);
  void advertisementDismissed();  // any thread
  void clearCallback();

  bool canShowExtremeAds() const;  // native ones, and the one before a cup match
  bool checkShowNativeAdGameStart();
  bool checkShowNativeAdGameEnd();
  bool checkShowNativeAdMenu();

  void showOfferwall();
  void offerwallCallback(bool, int, const std::string&);

  bool isPurchasedRemoveAds() const;
  void setPurchasedRemoveAds();

 private:
  void endRequest();
  bool takeNativeTurn(double& lastMinute);

  double lastAtGameStart_ = 0;  // minutes since the epoch
  double lastAtGameEnd_ = 0;
  double lastAtMenu_ = 0;
  bool extremeAllowed_ = false;
  Fn dismissed_;
  engine::Timer watchdog_;
};
