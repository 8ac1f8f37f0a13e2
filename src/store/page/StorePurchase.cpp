#include "StorePurchase.h"

#include "ConsumableTab.h"
#include "PopupColorSelection.h"
#include "core/Ask.h"
#include "core/Busy.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "game/stadium/Api.h"
#include "progress/missions/Api.h"
#include "store/ads/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

namespace {

// What is reported to the daily missions when an item is bought.
struct MissionReport {
  std::string_view kind;
  const char* part;  // reported with the price; null = not reported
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

// `unsure`: the server may have booked it all the same.
void onPurchaseFailed(const std::string& error, bool unsure, const PurchaseOutcomes& outcomes) {
  if (unsure) SpecialProductManager::getInstance()->getSpecialProductData(true);
  if (delegate()->pageState != pages::Store) return;
  if (error == "Not Enough Gold")
    openNotEnoughCurrency(Currency::gold);
  else if (error == "Not Enough Diamond!")
    openNotEnoughCurrency(Currency::diamonds);
  else
    refused({.error = error}, tr("Failed"), tr(error));
  if (unsure) outcomes.unsure();
}

void takeItem(const StoreOffer& offer, const Reply& reply) {
  const auto& [kind, id] = offer.item;
  PurchaseManager::getInstance()->purchaseItem(kind, id);
  StoreDiscountManager::getInstance()->removeItem(kind, id);
  takeBalances(reply.result);
}

// `sold` runs on whichever page the player is by then, so that nothing paid is lost.
void pay(int command, const Body& body, const PurchaseOutcomes& outcomes, const Done& sold) {
  auto answered = [=](const Reply& reply) {
    if (reply.ok) return sold(reply);
    onPurchaseFailed(reply.error, undecided(reply), outcomes);
  };
  ask(account, command, body, answered, {.overlay = true, .spends = true});
}

void buyItem(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  const auto& [kind, id] = offer.item;
  auto* discounts = StoreDiscountManager::getInstance();
  const int price = discounts->discountedPrice(kind, id, QXAssetManager::getInstance()->getPrice(kind, id));
  const bool discounted = discounts->getItemDiscount(kind, id) > 0;

  Body request{{"object", kind}, {"objectid", id}};
  if (offer.tab != StoreTab::Discount) request.add("watchvideo", false);
  pay(command::buyItem, request, outcomes, [=](const Reply& reply) {
    takeItem(offer, reply);
    outcomes.bought(offer);
    reportToMissions(offer, price, discounted);
  });
}

void buyPowerPack(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  pay(command::buyPowerUp, {{"item", offer.product.key}}, outcomes, [=](const Reply& reply) {
    takeBalances(reply.result);
    outcomes.bought(offer);
  });
}

void buySpecialProduct(const StoreOffer& offer, int jerseyColor, const PurchaseOutcomes& outcomes) {
  Body request{{"productID", to_string(offer.product.productId)}};
  if (jerseyColor > 0) request.add("color", jerseyColor);
  pay(command::specialProduct, request, outcomes, [=](const Reply& reply) {
    takeBalances(reply.result.object("purchase"));
    if (!reply.result.has("purchase")) return onPurchaseFailed("", true, outcomes);
    SpecialProductManager::getInstance()->getSpecialProductData(true);
    outcomes.bought(offer);
  });
}

void confirmPurchase(Fn yes) { confirm({.title = tr("Purchase"), .message = tr("Are you sure you want to purchase?")}, std::move(yes)); }

void onVideoWatched(const StoreOffer& offer, const PurchaseOutcomes& outcomes) {
  pay(command::buyItem, {{"object", offer.item.kind}, {"objectid", offer.item.id}, {"watchvideo", true}}, outcomes,
      [=](const Reply& reply) {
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
