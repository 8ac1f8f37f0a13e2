// Keeps this device's copy of the player in step with the server.
#include <algorithm>

#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "core/UserSettings.h"
#include "game/items/Api.h"
#include "progress/wheel/Api.h"
#include "scenes/home/Api.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "ui/CurrencyBar.h"

void GameManager::fetchProfileData(Alive::Token owner, Fn completion) {
  poll(account, 0, command::profile, {},
       [owner, completion](const Reply& reply) {
         delegate()->storeNeedsRefresh = true;
         takeProfile(reply.result);
         if (delegate()->pageState == pages::Splash) sendTags();
         if (owner) engine::fire(completion);
       },
       {.untilOk = true});
}

void GameManager::takeProfile(const Json& profile) {
  UserSettings::getInstance()->applyProfile(profile);
  takeLoginOfProfile();
  CurrencyBar::updateAll();
}

GameManager::RewardKind GameManager::fetchDataForReward(std::string_view rewardType, int itemId) {
  auto among = [&](const std::vector<FGameItemInfo>& items) {
    return std::ranges::any_of(items, [&](const auto& i) { return i.key == rewardType; });
  };
  if (rewardType == "gold" || rewardType == "diamond") {
    fetchProfileData();
    return rewardType == "gold" ? GoldReward : DiamondReward;
  }
  if (rewardType == "spin") {
    FortuneWheelButton::updateActiveButton();
    return SpinReward;
  }
  if (among(gameItems())) return SuperPowerReward;
  if (const bool booster = among(boosterItems()); booster || among(stadiumStoreItems())) {
    SpecialProductManager::getInstance()->getSpecialProductData(true);
    return booster ? BoosterReward : StadiumReward;
  }
  auto* assets = QXAssetManager::getInstance();
  const std::string kind(rewardType);
  PurchaseManager::getInstance()->purchaseItem(kind, itemId);  // or it would still be offered for money
  if (assets->isHiddenItem(kind, itemId))
    assets->fetchStoreData();
  else
    assets->markNew(kind, itemId);
  if (delegate()->pageState == pages::Modes) ModesScene::addNewItemBadgeToStore();
  return CosmeticReward;
}

void GameManager::sendTags() {
  const auto& user = *UserSettings::getInstance();
  Bridge::getInstance()->sendOneSignalTags({{"gold", std::to_string(user.getGold())},
                                            {"diamond", std::to_string(user.getDiamond())},
                                            {"supporter", std::to_string(user.getSupporters())},
                                            {"rank", std::to_string(user.getRank())},
                                            {"point", std::to_string(user.getPoints())},
                                            {"serverCountry", user.serverCountry}});
}
