#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "core/Stored.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/money/Paying.h"

namespace {

void stopAllRequests() {
  QXAssetManager::getInstance()->eraseFetchStoreDataCallback();
  IAPManager::getInstance()->stopWaiting();
  SpecialProductManager::getInstance()->loggedOut();
}

void forgetAccount() {
  stopAllRequests();
  QXAssetManager::getInstance()->forget();
  RewardedVideoManager::getInstance()->forget();
  PopupVideoForGold::forget();
}

void eraseAccount() {
  StoreTogether together;
  StoreDiscountManager::getInstance()->forget();
  AdManager::getInstance()->setNotPurchasedRemoveAds();
  adsInQuestion().erase();
  OfferManager::getInstance()->clearData();
  BundleOfferManager::getInstance()->forgetAccount();
  Stored<bool>("ExtraPowerActive").erase();
}

}  // namespace

void startStore() {
  AdManager::getInstance()->init();
  splashEntered.connect(app, stopAllRequests);
  accountPutAside.connect(app, forgetAccount);
  accountEnded.connect(app, eraseAccount);
}
