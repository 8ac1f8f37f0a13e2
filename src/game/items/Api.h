#pragma once
// The catalogues of super powers, boosters and stadium items.

#include <string>
#include <string_view>
#include <vector>

#include "core/Words.h"
#include "match/Rules.h"

// One entry of a catalogue. The texts are fixed. The numbers come from the server, and `src/store` sets them.
struct FGameItemInfo {
  std::string image{};
  std::string smallImage{};  // empty: none
  std::string key{};         // "freeze", "x2_gold"; a store pack is "freeze10"
  std::string title{};       // translated, like the description
  std::string description{};
  int productId = 0;
  int diamondPrice = 0;
  int goldPrice = 0;
  int count = 0;  // of a store pack: how many of its power the player holds
  Rect frame{};   // its cell in `image`; {} = all of it

  Art picture() const { return {image, frame}; }
  bool costsDiamonds() const { return diamondPrice > goldPrice; }
  int price() const { return costsDiamonds() ? diamondPrice : goldPrice; }
};

// Each is built at its first request and kept.
std::vector<FGameItemInfo>& gameItems();                  // super powers: the bomb ball first, the extra time last
std::vector<FGameItemInfo>& purchasableStoreGameItems();  // the same in packs of ten
std::vector<FGameItemInfo>& boosterItems();               // gold, fans, points, free entry, extra power: in the order of `Booster`
std::vector<FGameItemInfo>& stadiumStoreItems();          // in the order of `StadiumItem`
std::vector<FGameItemInfo>& diamondAttackItems();         // what a match offers for diamonds
std::vector<FGameItemInfo>& diamondDefenceItems();

FGameItemInfo getGameItemByName(std::string_view key);  // among the super powers; an empty record for any other key
std::vector<std::string> keysOf(const std::vector<match::Item>& powers);

std::vector<std::string> rememberedPowers();  // the first three of the last choice in the picker
