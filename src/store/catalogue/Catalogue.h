// The server's list of things to wear, read once into plain tables. Whatever makes no sense in it is left out.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "ItemKinds.h"
#include "PurchaseManager.h"
#include "StoreDiscountManager.h"

class Json;

struct Catalogue {
  enum class Mark { OnSale, Hidden, Other };

  static std::optional<Catalogue> read(const Json& result);  // empty if it lists no items

  std::vector<Wearable> order{};  // all items that have a mark
  std::map<Wearable, Mark> marks{};
  std::map<Wearable, int> prices{};
  std::vector<DiscountedItem> discounts{};
  std::vector<RewardedVideoItem> videoItems{};
};
