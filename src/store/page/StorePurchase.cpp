#include "StorePurchase.h"

#include "ConsumableTab.h"
#include "PopupColorSelection.h"
#include "core/Ask.h"
#include "core/Busy.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "game/Api.h"
#include "progress/Api.h"
#include "store/Api.h"
#include "ui/DialogSimpleAlert.h"
#include "ui/Dialogs.h"

namespace {

// How the daily missions hear of a bought item.
struct MissionReport {
  std::string_view kind;
  const char* part;  // with its price; null: not at all
  bool discount;
};
constexpr MissionReport missionReports[] = {{"kombin", nullptr, true},    {"head", "Head", true},   {"mask", nullptr, true},
                                            {"krampon", "Shoe", true},    {"forma", nullptr, true}, {"sapka", "Hat", false},
                                            {"gozluk", "Glasses", false}, {"kuyruk", "Tail", false}};

void reportToMissions(const StoreOffer& offer, int price, bool discounted) {
  auto& missions = *DailyMissionManager::getInstance();
  for (const MissionReport& report : missionReports) {
    if (!offer.kind->is(report.kind)) continue;
    if (report.part) missions.handleEvent(DailyMissionEventType::BuyItemAbovePrice, price, report.part);
    if (offer.tab == StoreTab::Discount || (discounted && report.discount)) missions.handleEvent(DailyMissionEventType::BuyDiscountItem, 1);
  }
}

void onPurchaseFailed(const Reply& reply, const PurchaseOutcomes& outcomes) {
  if (delegate()->pageState != pages::Store) return;
  if (undecided(reply)) {
    refused(reply, tr("Failed"), tr(reply.error));
    return outcomes.unsure();
  }
  if (reply.error == "Not Enough Gold")
    openNotEnoughCurrency(Currency::gold);
  else if (reply.error == "Not Enough Diamond!")
    openNotEnoughCurrency(Currency::diamonds);
  else
    refused(reply, tr("Failed"), tr(reply.error));
}

void takeItem(const StoreOffer& offer, const Reply& reply) {
  PurchaseManager::getInstance()->purchaseItem(offer.item.kind, offer.item.id);
  takeBalances(reply.result);
}

// `done` runs on whichever page the player is by then, so that nothing paid is lost.
void pay(int command, const Body& body, Done done) { ask(account, command, body, std::move(done), {.overlay = true, .spends = true}); }

void buyItem(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  const auto& [kind, id] = offer.item;
  auto* discounts = StoreDiscountManager::getInstance();
  const int price = discounts->discountedPrice(kind, id, QXAssetManager::getInstance()->getPrice(kind, id));
  const bool discounted = discounts->getItemDiscount(kind, id) > 0;

  Body request{{"object", kind}, {"objectid", id}};
  if (offer.tab != StoreTab::Discount) request.add("watchvideo", false);
  pay(command::buyItem, request, [=](const Reply& reply) {
    if (!reply.ok) return onPurchaseFailed(reply, outcomes);
    takeItem(offer, reply);
    if (discounted) {
      discounts->removeItem(offer.item.kind, offer.item.id);
      discounts->discountsSeen();
    }
    outcomes.bought(offer);
    reportToMissions(offer, price, discounted);
  });
}

void buyPowerPack(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  pay(command::buyPowerUp, {{"item", purchasableStoreGameItems()[size_t(offer.index)].key}}, [=](const Reply& reply) {
    if (!reply.ok) return onPurchaseFailed(reply, outcomes);
    takeBalances(reply.result);
    outcomes.bought(offer);
  });
}

void buySpecialProduct(const StoreOffer& offer, int jerseyColor, const PurchaseOutcomes& outcomes) {
  const FGameItemInfo& product = (offer.tab == StoreTab::X2 ? boosterItems() : stadiumStoreItems())[size_t(offer.index)];
  Body request{{"productID", to_string(product.productId)}};
  if (jerseyColor > 0) request.add("color", jerseyColor);
  pay(command::specialProduct, request, [=](const Reply& reply) {
    const bool granted = reply.ok && reply.result.has("purchase");
    if (granted || undecided(reply)) SpecialProductManager::getInstance()->getSpecialProductData(true);
    if (!granted) return onPurchaseFailed({.silent = reply.silent, .error = reply.error, .whole = reply.whole}, outcomes);
    takeBalances(reply.result.object("purchase"));
    outcomes.bought(offer);
  });
}

void confirmPurchase(Fn yes) { confirm({.title = tr("Purchase"), .message = tr("Are you sure you want to purchase?")}, std::move(yes)); }

void onVideoWatched(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  pay(command::buyItem, {{"object", offer.item.kind}, {"objectid", offer.item.id}, {"watchvideo", true}}, [=](const Reply& reply) {
    if (!reply.ok) return onPurchaseFailed(reply, outcomes);
    if (reply.result.has("watchCount")) {
      PurchaseManager::getInstance()->videoWatchedForItem(offer.item.kind, offer.item.id);
      return outcomes.videoCounted(offer);
    }
    takeItem(offer, reply);
    outcomes.bought(offer);
  });
}

}  // namespace

void purchaseOffer(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  if (offer.kind) return confirmPurchase([=] { buyItem(offer, outcomes); });
  if (offer.tab == StoreTab::Ozel) return buyPowerPack(offer, outcomes);

  auto buyInColor = [=](int color) { confirmPurchase([=] { buySpecialProduct(offer, color, outcomes); }); };
  if (offer.tab == StoreTab::Stadium && needsJerseyColor(offer.index))
    openPopup<PopupColorSelection>(buyInColor);
  else
    buyInColor(0);
}

void watchVideoFor(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  if (const int wait = PurchaseManager::getInstance()->nextVideoTime(); wait > 0) {
    DialogSimpleAlert::show(tr("Video"), tr("You can watch another video in %s.", secondsToString(timeIn::twoUnits, wait)));
    return;
  }
  adBreak(account, true, [=] {
    engine::after(account, 2, [=, overlay = Busy()]() mutable {
      onVideoWatched(offer, outcomes);
      overlay.end();
    });
  });
}
