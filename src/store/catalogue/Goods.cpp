#include "Goods.h"

#include "ItemKinds.h"
#include "QXAssetManager.h"
#include "core/LocalizationManager.h"
#include "game/figure/Api.h"
#include "game/items/Api.h"
#include "store/money/IAPManager.h"

namespace {

const FGameItemInfo* findConsumable(std::string_view key) {
  for (const auto* items : {&gameItems(), &boosterItems(), &stadiumStoreItems(), &purchasableStoreGameItems()})
    for (const FGameItemInfo& item : *items)
      if (item.key == key) return &item;
  return nullptr;
}

// The first packet that holds more than `amount`, or else the last one.
int packetAbove(int amount, int packets, int (*amountOf)(int)) {
  int index = 0;
  while (index < packets - 1 && amount >= amountOf(index)) ++index;
  return index;
}

void addWearable(Node* in, const Wearable& item, float height) {
  constexpr float canvas = 200, figureHeight = 150;
  const ItemKind& kind = *kindOf(item);
  const float point = height / kind.extent;
  if (kind.is("kombin")) {
    auto* figure = in->add<PlayerActor>()->init(0, false);
    figure->setKombin(item.id);
    figure->scale(point * canvas / figureHeight);
    figure->animateForUI(false, false);
    return;
  }
  const std::string path = sformat("player/%s/%i.png", kind.folder, item.id - kind.firstId);
  in->add<Sprite>({.at = -kind.middle * point, .width = canvas * point}, QXAssetManager::getInstance()->getActorTextureFileFromCache(path));
}

}  // namespace

bool isWearable(std::string_view kind) { return findItemKind(kind); }

Node* addItemPicture(Node* in, std::string kind, int value, float height) {
  Node* holder = in->add<Node>();
  auto show = [&](Art picture) { holder->add<Sprite>({.height = height}, std::move(picture)); };
  if (kind == "gold")
    show(IAPManager::getGoldPacketIcon(packetAbove(value, IAPManager::goldPackets, IAPManager::getGoldPacketAmmount)));
  else if (kind == "diamond")
    show(IAPManager::getDiamondPacketIcon(packetAbove(value, IAPManager::diamondPackets, IAPManager::getDiamondPacketAmmount)));
  else if (kind == "spin")
    show("page/store/wheel.png");
  else if (isWearable(kind))
    addWearable(holder, serverItem(kind, value), height);
  else if (const FGameItemInfo* item = findConsumable(kind))
    show(item->picture());
  return holder;
}

std::string itemCaption(std::string kind, int value) {
  if (kind == "gold" || kind == "diamond" || kind == "spin") return intFormat(value);
  if (const ItemKind* wearable = kindOf(serverItem(kind, value)))
    return LocalizationManager::getInstance()->turkish && wearable->turkishCaption ? wearable->turkishCaption : tr(wearable->caption);
  const FGameItemInfo* item = findConsumable(kind);
  return item ? item->title : "";
}
