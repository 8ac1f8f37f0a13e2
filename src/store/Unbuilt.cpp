#include "Api.h"
#include "core/Bridge.h"
#include "ui/ButtonImage.h"

SpecialProductManager* SpecialProductManager::getInstance() {
  static auto* instance = new SpecialProductManager;
  return instance;
}
void SpecialProductManager::getSpecialProductData(bool) {}
void SpecialProductManager::loggedOut() {}

OfferManager* OfferManager::getInstance() {
  static auto* instance = new OfferManager;
  return instance;
}
bool OfferManager::checkShowOffer() { return false; }
void OfferManager::isNewUser() {}
void OfferManager::justLoggedIn() {}
void OfferManager::clearData() {}

BundleOfferManager* BundleOfferManager::getInstance() {
  static auto* instance = new BundleOfferManager;
  return instance;
}
bool BundleOfferManager::checkShowOffer() { return false; }
void BundleOfferManager::isNewUser() {}
void BundleOfferManager::clearData() {}

bool PopupSpecialBundle::checkShowPopup() { return false; }

RewardedVideoManager* RewardedVideoManager::getInstance() {
  static auto* instance = new RewardedVideoManager;
  return instance;
}
void RewardedVideoManager::fetchData(Fn done) { engine::fire(done); }

AdManager* AdManager::getInstance() {
  static auto* instance = new AdManager;
  return instance;
}
void AdManager::initAdvertisement(bool inEurope, bool consentGranted) {
  Bridge::getInstance()->initAdvertisement(inEurope, consentGranted);
}
void AdManager::showAdvertisement(bool, Fn dismissed) { engine::fire(dismissed); }
void AdManager::advertisementDismissed() {}
void AdManager::offerwallCallback(bool, int, const std::string&) {}
void AdManager::clearCallback() {}
bool AdManager::checkShowNativeAdMenu() { return false; }
bool AdManager::isPurchasedRemoveAds() const { return false; }

void SpecialProductManager::onDataReceived(Alive::Token, Fn) {}
double SpecialProductManager::getX2TimeLeft(Booster) const { return 0; }
double SpecialProductManager::getStadiumTimeLeft(StadiumItem) const { return 0; }
bool SpecialProductManager::isStadiumPermanent(StadiumItem) const { return false; }
int SpecialProductManager::getStadiumColor() const { return 0; }

void OfferManager::didSpendMoney() {}
void BundleOfferManager::clearRichnessData() {}

void AdManager::setPurchasedRemoveAds() {}
void AdManager::setNotPurchasedRemoveAds() {}
bool AdManager::canShowExtremeAds() { return false; }
bool AdManager::checkShowNativeAdGameStart() { return false; }
void AdManager::checkShowNativeAdGameEnd() {}
