#include "PowerPrices.h"

#include <algorithm>

#include "core/Json.h"
#include "game/items/Api.h"

void setPowerPrices(const Json& prices) {
  for (auto* items : {&purchasableStoreGameItems(), &gameItems()})
    for (FGameItemInfo& item : *items) {
      if (!prices.has(item.key)) continue;
      item.goldPrice = std::max(0, prices.object(item.key).number("gold"));
      item.diamondPrice = std::max(0, prices.object(item.key).number("diamond"));
    }
  std::ranges::stable_sort(purchasableStoreGameItems(), {},
                           [](const FGameItemInfo& pack) { return std::pair(pack.diamondPrice, pack.goldPrice); });
}

void forgetPowerPrices() {
  for (auto* items : {&purchasableStoreGameItems(), &gameItems()})
    for (FGameItemInfo& item : *items) item.goldPrice = item.diamondPrice = 0;
}
