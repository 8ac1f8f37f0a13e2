#include "StoreDiscountManager.h"

#include <algorithm>
#include <utility>

#include "PurchaseManager.h"
#include "core/Stored.h"
#include "core/Words.h"

namespace {
Stored<std::string> knownDiscounts() { return Stored<std::string>(Of::Account, "oldDiscountedItems"); }
Stored<bool> discountsAreNews() { return Stored<bool>(Of::Account, "newDiscountAvailable"); }
}  // namespace

StoreDiscountManager* StoreDiscountManager::getInstance() {
  static auto* instance = new StoreDiscountManager;
  return instance;
}

void StoreDiscountManager::addDiscountedItem(DiscountedItem item) {
  item.percent = std::clamp(item.percent, 0, 100);
  if (!PurchaseManager::getInstance()->hasItem(item.kind, item.id)) discountedItems.push_back(std::move(item));
}

void StoreDiscountManager::saveDiscountedItems() {
  if (discountedItems.empty()) return forget();

  const std::string before = knownDiscounts();
  std::string now;
  bool further = false;  // true if an item was added; those that have gone or were bought are no news
  for (const DiscountedItem& item : discountedItems) {
    const std::string entry = sformat("discountedItems_%s_%i/", item.kind, item.id);
    further |= before.find(entry) == before.npos;
    now += entry;
  }
  now += "#";
  if (now == before) return;

  StoreTogether together;
  const bool suppressed = std::exchange(suppressNextNotice, false);
  if (before.empty())
    discountsAreNews() = false;
  else if (further && !suppressed)
    discountsAreNews() = true;
  knownDiscounts() = now;
}

void StoreDiscountManager::removeItem(const std::string& kind, int id) {
  std::erase_if(discountedItems, [&](const DiscountedItem& item) { return item.id == id && item.kind == kind; });
}

float StoreDiscountManager::getItemDiscount(const std::string& kind, int id) const {
  for (const DiscountedItem& item : discountedItems)
    if (item.id == id && item.kind == kind) return float(item.percent) / 100;
  return 0;
}

int StoreDiscountManager::discountedPrice(const std::string& kind, int id, int price) const {
  const float discount = getItemDiscount(kind, id);
  if (discount == 0) return price;  // as a float, a very high price would lose digits
  return int(float(price) - float(price) * discount);
}

bool StoreDiscountManager::newDiscountAvailable() const { return discountsAreNews(); }

void StoreDiscountManager::discountsSeen() { discountsAreNews() = false; }

void StoreDiscountManager::forget() {
  discountedItems.clear();
  StoreTogether together;
  knownDiscounts() = "";
  discountsSeen();
}
