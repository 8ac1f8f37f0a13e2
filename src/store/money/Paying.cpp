#include "Paying.h"

#include "Commands.h"
#include "PopupNotEnoughCurrency.h"
#include "core/AudioManager.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "store/ads/Api.h"
#include "store/catalogue/Api.h"
#include "ui/CurrencyBar.h"

void takeBalances(const Json& balances) {
  auto& user = *UserSettings::getInstance();
  const int gold = balances.number("gold", -1);
  const int diamonds = balances.number("diamond", -1);
  if (gold < 0 && diamonds < 0) return GameManager::fetchProfileData();

  StoreTogether together;
  if (gold >= 0) user.setGold(gold);
  if (diamonds >= 0) user.setDiamond(diamonds);
  delegate()->storeNeedsRefresh = true;
  CurrencyBar::updateAll();
}

bool affordable(Price price) {
  const auto& user = *UserSettings::getInstance();
  return (price.diamonds ? user.getDiamond() : user.getGold()) >= price.amount;
}

bool payable(Price price, std::string message, bool freeRoom) {
  if (affordable(price)) return true;
  openNotEnoughCurrency(price.currency(), std::move(message), freeRoom);
  return false;
}

PopupBase* openNotEnoughCurrency(Currency currency, std::string message, bool freeRoom, Fn onXClose) {
  auto* prompt = (new PopupNotEnoughCurrency)->setUp();
  prompt->diamondMode = currency == Currency::diamonds;
  prompt->message = std::move(message);
  prompt->showFreeRoom = freeRoom;
  prompt->onXClose(std::move(onXClose));
  prompt->openAndForget();
  return prompt;
}

void reloadAfterPurchase(Alive::Token owner, Fn done) {
  sound("purchase.wav");
  auto overlay = owner ? std::make_shared<Busy>() : nullptr;  // a player who has left needn't wait
  QXAssetManager::getInstance()->fetchStoreData([owner, done, overlay](bool inProgress, float) {
    if (inProgress) return;
    GameManager::fetchProfileData(account, [owner, done, overlay] {
      if (overlay) overlay->end();
      if (owner) engine::fire(done);
    });
  });
}

void buyProduct(Alive::Token owner, std::string product, Fn bought) {
  IAPManager::getInstance()->purchase(product, [owner, bought](const std::string&, int state, auto&&...) {
    if (state <= IAPManager::Failed) return sound("wrong.wav");
    reloadAfterPurchase(owner, bought);
  });
}

Stored<bool> adsInQuestion() { return Stored<bool>(Of::Account, "askWhetherAdsRemoved"); }

void askSpending(Alive::Token owner, std::function<void(const Json&)> done) {
  ask(owner, command::spending, {}, [done](const Reply& reply) {
    if (!reply.ok) return;
    StoreTogether together;
    if (reply.result.flag("removeAds")) AdManager::getInstance()->setPurchasedRemoveAds();
    adsInQuestion() = false;
    engine::fire(done, reply.result);
  });
}
