#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "store/money/Paying.h"

namespace {

void stopAllRequests() {
  QXAssetManager::getInstance()->eraseFetchStoreDataCallback();
  IAPManager::getInstance()->stopWaiting();
  stopPaying();
  SpecialProductManager::getInstance()->loggedOut();
}

}  // namespace

void startStore() {
  splashEntered.connect(app, stopAllRequests);
  accountPutAside.connect(app, [] {
    stopAllRequests();
    QXAssetManager::getInstance()->forget();
  });
  accountEnded.connect(app, [] {
    StoreDiscountManager::getInstance()->forget();
    AdManager::getInstance()->setNotPurchasedRemoveAds();
    OfferManager::getInstance()->clearData();
    BundleOfferManager::getInstance()->clearData();
  });
}
