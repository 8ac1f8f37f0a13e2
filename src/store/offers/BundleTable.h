// What the bundle of each spending level holds.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "BundleSchedule.h"

struct BundleItem {
  std::string kind{};
  int value = 0;           // an amount, or the id of a thing to wear
  bool storeItem = false;  // marked as new in the store once it is bought
  int rangeMin = 0;        // the lowest price, if the value is drawn among the items in a price range
  int rangeMax = 0;

  bool drawnButOwned() const;  // bought in the store since the draw
};

struct BundleDetail {
  std::string title{};
  float priceFactor = 1;  // the struck-out price, as a multiple of the real one
  std::string productId{};
  std::vector<BundleItem> items{};
  int variant = 1;
};

// Nothing when an item cannot be drawn. What was drawn is kept until `dropDrawnBundleItems`.
std::optional<BundleDetail> getBundleItem(SpendingLevel level, int orderNumber);
void dropDrawnBundleItems();
