#pragma once

#include <string>
#include <vector>

#include "core/Words.h"

// One entry of an item catalogue.
struct FGameItemInfo {
  std::string key;  // "freeze", "x2_gold"
};
const std::vector<FGameItemInfo>& gameItems();          // super powers
const std::vector<FGameItemInfo>& boosterItems();       // what doubles gold, fans and the like
const std::vector<FGameItemInfo>& stadiumStoreItems();  // what stands in a stadium
