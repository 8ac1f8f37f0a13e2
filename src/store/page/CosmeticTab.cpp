#include "CosmeticTab.h"

#include <algorithm>
#include <set>

#include "CostTag.h"
#include "core/AudioManager.h"
#include "game/figure/Api.h"
#include "store/catalogue/Api.h"
#include "ui/Make.h"

namespace {

constexpr int costTagNumber = 1, coverNumber = 2;  // tags of a tile's children
float coverDown() { return -10_u; }
float coverUp() { return 200_u; }

bool isOwned(const Wearable& item) { return PurchaseManager::getInstance()->hasItem(item.kind, item.id); }
bool unlocksByVideo(const Wearable& item) { return PurchaseManager::getInstance()->isRewardedVideoItem(item.kind, item.id); }

std::string videoProgress(const Wearable& item) {
  const auto& videos = *PurchaseManager::getInstance();
  return sformat("%d/%d", videos.completedVideoCountForItem(item.kind, item.id), videos.requiredVideoCountForItem(item.kind, item.id));
}

struct ItemTag : CostTag {
  ItemTag(const Wearable& item, bool isNew) : CostTag(pictureFor(item, isNew), 92.5_u) {
    if (unlocksByVideo(item)) {
      priceLabel = write(videoProgress(item), ink::white);
    } else if (isOwned(item)) {
      write(tr("New"), ink::white);
    } else {
      const int price = QXAssetManager::getInstance()->getPrice(item.kind, item.id);
      writePrice(price, StoreDiscountManager::getInstance()->discountedPrice(item.kind, item.id, price),
                 isNew ? ink::white : Color{0, 0, 0});
    }
  }
  static const char* pictureFor(const Wearable& item, bool isNew) {
    if (unlocksByVideo(item)) return "page/store/label4.png";
    return isNew ? "page/store/label2new.png" : "page/store/label2.png";
  }
  Label* priceLabel = nullptr;
};

}  // namespace

CosmeticTab::CosmeticTab(const TabInfo& tab, const Outfit& outfit) : tab_(tab.tab), outfit_(outfit) {
  const ItemKind& kind = *findItemKind(tab.kind);
  auto& catalogue = *QXAssetManager::getInstance();
  const std::vector<int>& unseen = catalogue.newItems[kind.word];
  const std::set<int> fresh(unseen.begin(), unseen.end());
  const int worn = outfit.wornOf(kind);

  if (kind.optional) entries_.push_back({&kind, {kind.serverWord, Outfit::noneOf(kind)}});
  for (int id : catalogue.storeItems[kind.word]) {
    const Wearable item = kind.item(id);
    if (item.id == worn) start_ = count();
    if (fresh.contains(id) && item.id != 0 && !(kind.is("kombin") && isOwned(item))) new_.push_back(count());
    entries_.push_back({&kind, item});
  }
}

CosmeticTab::CosmeticTab(const Outfit& outfit) : tab_(StoreTab::Discount), outfit_(outfit) {
  for (const DiscountedItem& discounted : StoreDiscountManager::getInstance()->discountedItems) {
    const Wearable item{discounted.kind, discounted.id};
    if (const ItemKind* kind = kindOf(item); kind && !isOwned(item)) entries_.push_back({kind, item});
  }
}

void CosmeticTab::fill(Node* tile, int position) {
  const auto& [kind, item] = entries_[size_t(position)];
  auto* figure = tile->add<PlayerActor>()->init(0, false);
  figure->setStyle(outfit_.tried(*kind, item.id));
  figure->setScale(1.1_h / 350);
  figure->setPosition({});
  figure->animateForStore(true);

  const bool owned = isOwned(item), isNew = std::ranges::binary_search(new_, position);
  if (!owned)
    tile->add<Sprite>({.at = {0, coverDown()}, .anchor = engine::corner::bottom, .height = 207.5_u}, "page/store/lock.png")
        ->tag(coverNumber);
  if (!owned || isNew) tile->add<ItemTag>({.at = {60_u, 116_u}}, item, isNew)->tag(costTagNumber);
}

void CosmeticTab::focus(Node* tile, bool on) {
  Node* cover = tile->child(coverNumber);
  if (!cover) return;
  cover->stopActions();
  cover->run(engine::moveTo({0, on ? coverUp() : coverDown()}, .3f));
}

StoreOffer CosmeticTab::select(int position) {
  const auto& [kind, item] = entries_[size_t(position)];
  QXAssetManager::getInstance()->itemViewed(kind->word, item.id - kind->firstId);
  StoreOffer offer{.tab = tab_, .kind = kind, .item = item};
  if (!isOwned(item))
    offer.step = unlocksByVideo(item) ? StoreOffer::Step::Watch : StoreOffer::Step::Buy;
  else if (outfit_.canUse(*kind, item.id))
    offer.step = StoreOffer::Step::Use;
  return offer;
}

void CosmeticTab::showVideoProgress(Node* tile, const Wearable& item) {
  auto* tag = dynamic_cast<ItemTag*>(tile->child(costTagNumber));
  Label* label = tag ? tag->priceLabel : nullptr;
  if (!label) return;
  auto pop = [label, item] {
    label->text(videoProgress(item));
    label->scale(1.4f);
    sound("correct.wav");
  };
  label->run(engine::sequence(engine::delay(.3f), engine::call(pop), engine::scaleTo(1, .2f)));
}
