#include "Start.h"

#include "core/Ask.h"
#include "core/Signals.h"
#include "store/ads/Api.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"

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

}  // namespace

void startStore() {
  AdManager::getInstance()->init();
  splashEntered.connect(app, stopAllRequests);
  accountPutAside.connect(app, forgetAccount);
  accountEnded.connect(app, [] { BundleOfferManager::getInstance()->clearData(); });
}
