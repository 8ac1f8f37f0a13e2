#include "BundleTable.h"

#include <algorithm>

#include "core/Stored.h"
#include "core/Words.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/catalogue/QXAssetManager.h"
#include "store/money/IAPManager.h"

namespace {

constexpr size_t mostBundleItems = 5;

struct BundleRow {
  SpendingLevel level;
  float priceFactor;
  std::vector<BundleItem> items;
};

BundleItem drawn(const char* kind, int cheapest, int dearest) { return {kind, 0, true, cheapest, dearest}; }

// The rows of one level take turns.
std::vector<BundleRow> bundleRows() {
  using enum SpendingLevel;
  const BundleItem unmarkedBoots{"krampon", 0, false, 450'000, 750'000};
  return {
      {newcomer, 5.48f, {{"diamond", 300}, {"head", 79, true}, {"gold", 200'000}, {"bundlepower", 10}}},
      {none, 5.28f, {drawn("mask", 300'000, 5'000'000), {"diamond", 130}, {"gold", 500'000}, {"x2_supporter", 1}}},
      {none,
       5.32f,
       {drawn("head", 750'000, 2'000'000), drawn("gozluk", 300'000, 2'000'000), drawn("sapka", 200'000, 1'500'000), {"diamond", 130}}},
      {none, 6.12f, {{"stadiumNameTag", 1}, drawn("mask", 400'000, 5'000'000), {"x2_gold", 1}, {"gold", 200'000}}},
      {none, 8.97f, {{"x2_supporter", 1}, {"stadiumBundle", 1}, {"extra_power", 1}, {"combined_ticket", 1}}},
      {none, 9.59f, {{"combined_ticket", 1}, {"x2_gold", 1}, {"diamond", 130}, drawn("head", 700'000, 2'000'000)}},
      {none, 15.30f, {drawn("mask", 400'000, 3'000'000), unmarkedBoots, {"stadiumBundle", 1}, {"diamond", 130}}},
      {small, 3.19f, {{"gold", 500'000}, {"diamond", 300}, {"x2_gold", 1}, drawn("mask", 4'000'000, 15'000'000)}},
      {medium, 2.01f, {drawn("mask", 15'000'000, 30'000'000), {"x2_gold", 1}, {"stadiumBundle", 1}, {"diamond", 1'500}}},
      {large, 2.00f, {drawn("kombin", 28'000'000, 100'000'000), {"diamond", 4'000}, {"x2_gold", 1}, {"stadiumBundle", 1}}},
  };
}

Stored<int> drawnValue(size_t position) { return Stored<int>(Of::Account, sformat("bundleItemValue%i", position)); }

bool generateDetailData(std::vector<BundleItem>& items) {
  StoreTogether together;
  for (size_t i = 0; i < items.size(); ++i) {
    BundleItem& item = items[i];
    if (item.rangeMax > 0) {
      item.value = drawnValue(i);
      if (item.value == 0 || item.drawnButOwned()) {
        item.value = QXAssetManager::getInstance()->getRandomItemWithRange(item.kind, item.rangeMax, item.rangeMin);
        drawnValue(i) = item.value;
      }
    }
    if (item.value == 0) return false;
  }
  return true;
}

}  // namespace

bool BundleItem::drawnButOwned() const { return rangeMax > 0 && PurchaseManager::getInstance()->hasItem(kind, value); }

std::optional<BundleDetail> getBundleItem(SpendingLevel level, int orderNumber) {
  std::vector<BundleRow> rows = bundleRows();
  std::erase_if(rows, [level](const BundleRow& row) { return row.level != level; });
  if (rows.empty()) return {};
  const size_t turn = size_t(std::max(0, orderNumber)) % rows.size();
  BundleDetail detail{.title = level == SpendingLevel::newcomer ? tr("Starter Pack") : tr("Special Offer For You"),
                      .priceFactor = rows[turn].priceFactor,
                      .productId = IAPManager::getBundlePacketId(int(level) - 1),
                      .items = rows[turn].items,
                      .variant = int(turn) + 1};
  if (!generateDetailData(detail.items)) return {};
  return detail;
}

void dropDrawnBundleItems() {
  StoreTogether together;
  for (size_t i = 0; i < mostBundleItems; ++i) drawnValue(i).erase();
}
