#include "Api.h"
#include "ui/ButtonImage.h"

OfferManager::OfferManager() = default;
OfferManager* OfferManager::getInstance() {
  static auto* instance = new OfferManager;
  return instance;
}
bool OfferManager::checkShowOffer() { return false; }
void OfferManager::isNewUser() {}
void OfferManager::justLoggedIn() {}
void OfferManager::clearData() {}
void OfferManager::didSpendMoney() {}
bool OfferManager::hasSpent() const { return false; }

BundleOfferManager::BundleOfferManager() = default;
BundleOfferManager* BundleOfferManager::getInstance() {
  static auto* instance = new BundleOfferManager;
  return instance;
}
bool BundleOfferManager::checkShowOffer() { return false; }
void BundleOfferManager::isNewUser() {}
void BundleOfferManager::clearRichnessData() {}
void BundleOfferManager::forgetAccount() {}

bool checkShowOffers() { return false; }
void setCornerOffersVisible(bool) {}

bool PopupSpecialBundle::checkShowPopup() { return false; }
bool PopupSpecialBundle::setPriceDataForUser() { return false; }
void PopupSpecialBundle::build() {}
bool PopupSummerOffer::initialize() { return false; }
void PopupSummerOffer::build() {}

void openCampaign(bool, std::string, CampaignMode, Fn closed) { engine::fire(closed); }
PopupBase* openPromotion() { return nullptr; }
