#include <gtest/gtest.h>

#include "core/Json.h"
#include "store/catalogue/PurchaseManager.h"
#include "store/page/Outfit.h"

namespace {

TEST(Outfit, WhatIsPutOnLastStays) {
  Outfit early{{.head = 9}};
  early.wear(*findItemKind("sapka"), -1);
  EXPECT_EQ(early.worn, (FPlayerStyle{.head = 9, .sapka = -1})) << "nobody knows yet whether that head is his";
  PurchaseManager::getInstance()->loadPurchasesFromJSON(Json::parse(R"({"result":{"purchases":[]}})"));
  for (int id : {3, 105, 113}) PurchaseManager::getInstance()->purchaseItem("gozluk", id);
  PurchaseManager::getInstance()->purchaseItem("sapka", 2);
  const struct {
    FPlayerStyle before;
    const char* kind;
    int id;
    bool usable;
    FPlayerStyle after;
  } cases[] = {
      {{.sapka = 2}, "mask", 113, true, {.gozluk = 113}},
      {{.gozluk = 113}, "sapka", 2, true, {.sapka = 2}},
      {{.sapka = 2}, "mask", 105, true, {.sapka = 2, .gozluk = 105}},
      {{.gozluk = 105}, "mask", noGlasses, true, {}},
      {{.gozluk = 3}, "mask", noGlasses, false, {.gozluk = 3}},
      {{.gozluk = 105}, "gozluk", -1, true, {.gozluk = -1}},
      {{}, "sapka", -1, false, {.sapka = -1}},
      {{.kombin = 201}, "head", 0, true, {}},
      {{.head = 9}, "kombin", 201, true, {.head = 9, .kombin = 201}},
      {{.head = 9}, "sapka", 2, true, {.sapka = 2}},  // that head is not the player's
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    Outfit outfit{c.before};
    EXPECT_EQ(outfit.canUse(*findItemKind(c.kind), c.id), c.usable);
    outfit.wear(*findItemKind(c.kind), c.id);
    EXPECT_EQ(outfit.worn, c.after);
  }
}

}  // namespace
