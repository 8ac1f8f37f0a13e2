#include "StoreData.h"

#include <algorithm>

#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "game/items/Api.h"
#include "store/catalogue/PurchaseManager.h"

namespace {

constexpr float refreshPatience = 15, tryPatience = 5, refusalPause = 2;  // seconds

// Asks up to `tries` times. `done` gets the first ok, or else the last reply.
void askUpTo(int tries, engine::Alive::Token owner, int command, const Body& body, Done done) {
  auto answered = [=](const Reply& reply) {
    if (reply.ok || tries == 1) return done(reply);
    engine::after(owner, reply.silent ? 0 : refusalPause, [=] { askUpTo(tries - 1, owner, command, body, done); });
  };
  ask(owner, command, body, answered, {.anyStatus = true, .limit = tries == 1 ? refreshPatience : tryPatience});
}

void takePowerStock(const Json& stock) {
  constexpr std::string_view packSize = "10";
  for (FGameItemInfo& pack : purchasableStoreGameItems())
    pack.count = std::max(0, stock.number(pack.key.substr(0, pack.key.size() - packSize.size())));
}

}  // namespace

void StoreData::refresh(Fn ready) {
  refresh_.renew();
  overlay_ = Busy();
  ready_ = false;
  missing_ = 0;
  engine::after(refresh_, refreshPatience, [this] {
    overlay_.reset();
    refresh_.renew();
    delegate()->giveUpLine();
  });

  auto fetch = [&](int number, const Body& body, Done take, int tries = 1) {
    ++missing_;
    auto answered = [this, ready, take](const Reply& reply) {
      if (reply.silent) return;
      if (reply.ok && reply.whole.has("result")) take(reply);
      if (--missing_ > 0) return;
      refresh_.renew();
      ready_ = true;
      ready();
      overlay_.reset();
    };
    askUpTo(tries, refresh_, number, body, answered);
  };
  auto takeOwned = [](const Reply& reply) { PurchaseManager::getInstance()->loadPurchasesFromJSON(reply.whole); };
  const int tries = PurchaseManager::getInstance()->listHasCome() ? 1 : 3;  // without the list, the store would sell what the player owns
  fetch(command::ownedItems, {}, takeOwned, tries);
  fetch(command::powerUps, {}, [](const Reply& reply) { takePowerStock(reply.result); });
  if (specialListLoaded_) return;
  fetch(command::specialProduct, {{"productID", ""}}, [this](const Reply& reply) {
    specialListLoaded_ = reply.result.isArray("products");
    takeProducts(reply.result.array("products"));
  });
}

// The list holds the boosters and then the stadium items, each in the order of its catalogue.
void StoreData::takeProducts(const std::vector<Json>& products) {
  auto next = products.begin();
  auto read = [&](std::vector<FGameItemInfo>& items, auto onSale) {
    std::vector<Product> listed;
    for (size_t i = 0; i < items.size() && next != products.end(); ++i, ++next) {
      items[i].productId = next->number("id");
      if (onSale(items[i].key, *next)) listed.push_back({int(i), std::max(0, next->number("diamond"))});
    }
    return listed;
  };
  boosters = read(boosterItems(), [](const std::string& key, const Json& product) {
    return product.flag("enabled", true) && !(key == "extra_power" && delegate()->extraPowerDisabled);
  });
  stadiumItems = read(stadiumStoreItems(), [](const std::string& key, const Json&) { return key != "stadiumBanner"; });
}
