#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/Words.h"

// The catalogue of what a player can wear, and what of it is new to this one.
class QXAssetManager {
 public:
  static QXAssetManager* getInstance();
  void fetchStoreData(std::function<void(bool inProgress, float percent)> progress = {});
  void countryChanged();  // other items, other discounts
  bool isHiddenItem(std::string kind, int id) const;
  std::map<std::string, std::vector<int>> newItems;
};

class StoreDiscountManager {
 public:
  static StoreDiscountManager* getInstance();
  bool skipNextNotice = false;  // the next list of discounts is no news
};
