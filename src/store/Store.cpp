#include "Api.h"
#include "core/PlainPage.h"

void startStore() {}

Ref<Node> Store::createScene() { return engine::make<PlainPage>("Store"); }

PopupBase* openMarket() { return nullptr; }
void openNotEnoughCurrency(int, bool) {}

QXAssetManager* QXAssetManager::getInstance() {
  static auto* instance = new QXAssetManager;
  return instance;
}
void QXAssetManager::fetchStoreData(std::function<void(bool, float)> progress) {
  if (progress) engine::post([progress = std::move(progress)] { progress(false, 100); });
}
void QXAssetManager::countryChanged() {}
bool QXAssetManager::isHiddenItem(std::string, int) const { return false; }

StoreDiscountManager* StoreDiscountManager::getInstance() {
  static auto* instance = new StoreDiscountManager;
  return instance;
}

IAPManager* IAPManager::getInstance() {
  static auto* instance = new IAPManager;
  return instance;
}
std::string IAPManager::getDiamondPacketId(int index, int) { return sformat("diamond_packet_%d", index + 1); }
void IAPManager::setDiamondPacketData(int, int) {}
void IAPManager::setGoldPacketData(int, int, int) {}
void IAPManager::purchaseConcluded(const std::string&, int, const std::string&, const std::string&) {}

SpecialProductManager* SpecialProductManager::getInstance() {
  static auto* instance = new SpecialProductManager;
  return instance;
}
void SpecialProductManager::getSpecialProductData(int) {}
