#include "QXAssetManager.h"

#include <algorithm>
#include <set>

#include "Catalogue.h"
#include "PowerPrices.h"
#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "engine/Random.h"

namespace {

Stored<std::string> cachedCatalogue() { return Stored<std::string>("QXAssetManager_CACHE150x"); }
Stored<bool> catalogueWasFetched() { return Stored<bool>("dataWasFetchedBefore"); }
Stored<bool> itemWasViewed(const std::string& kind, int id) { return Stored<bool>(sformat("item_viewed_%s%i", kind, id)); }

template <class Key>
void sortIds(std::vector<int>& ids, Key key) {
  std::vector<std::pair<int64_t, int>> keyed;
  for (int id : ids) keyed.emplace_back(key(id), id);
  std::ranges::stable_sort(keyed, {}, &std::pair<int64_t, int>::first);
  for (size_t i = 0; i < ids.size(); ++i) ids[i] = keyed[i].second;
}

}  // namespace

struct QXAssetManager::State {
  Catalogue catalogue{};
  bool everythingIsSeen = false;  // nothing in the next catalogue counts as new
  JoinedFetch<bool, float> fetch{};
  Alive requests{};
};

QXAssetManager::QXAssetManager() : state_(std::make_unique<State>()) {}
QXAssetManager::~QXAssetManager() = default;

QXAssetManager* QXAssetManager::getInstance() {
  static auto* instance = new QXAssetManager;
  return instance;
}

// A running fetch begins anew, since its answers may be older than what the caller has just bought.
void QXAssetManager::fetchStoreData(Progress progress) {
  state_->fetch.join(account, std::move(progress));
  state_->requests.renew();
  struct Came {
    bool owned = false, catalogue = false;
  };
  auto came = std::make_shared<Came>();
  auto takeOwned = [this, came](const Reply& reply) {
    PurchaseManager::getInstance()->loadPurchasesFromJSON(reply.whole);
    came->owned = true;
    if (!came->catalogue) return;
    listItems();
    judgeNews();
  };
  auto takeCatalogue = [this, came](const Reply& reply) {
    const std::string text = reply.whole.dump();
    came->catalogue = readCatalogue(text);
    if (!delegate()->offline) {  // offline play has its own catalogue
      if (came->catalogue)
        cachedCatalogue() = text;
      else if (storeItems["head"].empty())
        came->catalogue = readCatalogue(cachedCatalogue());
    }
    if (came->catalogue && came->owned) judgeNews();
    state_->fetch.end(false, 100);
  };
  poll(state_->requests, 0, command::ownedItems, {}, takeOwned, {.anyStatus = true, .untilOk = true});
  poll(state_->requests, 0, command::catalogue, {}, takeCatalogue, {.untilOk = true});
}

void QXAssetManager::eraseFetchStoreDataCallback() {
  state_->requests.renew();
  state_->fetch = {};
}

bool QXAssetManager::parse150(const std::string& reply) {
  if (!readCatalogue(reply)) return false;
  judgeNews();
  return true;
}

bool QXAssetManager::readCatalogue(const std::string& reply) {
  const Json whole = Json::parse(reply);
  if (whole.text("status") != "ok") return false;
  std::optional<Catalogue> catalogue = Catalogue::read(whole.object("result"));
  if (!catalogue) return false;

  state_->catalogue = std::move(*catalogue);
  setPowerPrices(whole.object("result.itemGoldOrDiamond"));
  auto& owned = *PurchaseManager::getInstance();
  std::vector<RewardedVideoItem>& videoItems = state_->catalogue.videoItems;
  for (RewardedVideoItem& item : videoItems) item.completedCount = owned.completedVideoCountForItem(item.kind, item.id);
  owned.clearRewardedVideoItemData();
  for (const RewardedVideoItem& item : videoItems) owned.addRewardedVideoItem(item);
  listItems();
  return true;
}

bool QXAssetManager::parseFromCache() { return parse150(cachedCatalogue()); }

void QXAssetManager::listItems() {
  const Catalogue& catalogue = state_->catalogue;
  const auto& owned = *PurchaseManager::getInstance();
  storeItems.clear();
  std::set<Wearable> listed;
  auto list = [&](const Wearable& item) {
    const ItemKind& kind = *kindOf(item);
    const int id = item.id - kind.firstId;
    const bool partOfAnOutfit = id >= firstMask && !kind.is("kombin") && !kind.is("mask");
    if (partOfAnOutfit || !listed.insert(item).second) return;
    storeItems[kind.word].push_back(id);
  };
  for (const Wearable& item : catalogue.order)
    if (catalogue.marks.at(item) == Catalogue::Mark::OnSale || owned.hasItem(item.kind, item.id)) list(item);
  for (const RewardedVideoItem& video : catalogue.videoItems) list({video.kind, video.id});
  orderItems();

  auto& discounts = *StoreDiscountManager::getInstance();
  discounts.discountedItems.clear();
  for (const DiscountedItem& item : catalogue.discounts) discounts.addDiscountedItem(item);
}

// Call it after the owned items have come, because the lists of items and of discounts depend on them.
void QXAssetManager::judgeNews() {
  const bool mayBeNew = catalogueWasFetched() && !std::exchange(state_->everythingIsSeen, false);
  StoreTogether together;
  for (const auto& [kind, ids] : storeItems)
    for (int id : ids) {
      if (!mayBeNew)
        itemWasViewed(kind, id) = true;
      else if (!itemWasViewed(kind, id))
        markNew(kind, id);
    }
  catalogueWasFetched() = true;
  StoreDiscountManager::getInstance()->saveDiscountedItems();
}

// Owned items come first, then free ones, then those that videos unlock, owned or not, then the rest by price.
int64_t QXAssetManager::getPriceForOrder(const std::string& kind, int id) const {
  const auto& owned = *PurchaseManager::getInstance();
  const Wearable item = serverItem(kind, id);
  if (owned.isRewardedVideoItem(item.kind, item.id)) return 10;
  const int64_t price = getPrice(kind, id);
  return owned.hasItem(kind, id) ? price / 100 - 1'000'000 : price * 10;
}

void QXAssetManager::orderItems() {
  constexpr size_t randomLooks = 10;
  for (auto& [kind, ids] : storeItems) sortIds(ids, [this, &word = kind](int id) { return getPriceForOrder(word, id); });
  for (const char* kind : {"head", "forma", "krampon"}) {
    std::vector<int>& ids = randomLookItems[kind];
    ids = storeItems[kind];
    sortIds(ids, [&](int id) { return getPrice(kind, id); });
    ids.resize(std::min(ids.size(), randomLooks));
  }
}

void QXAssetManager::countryChanged() {
  state_->everythingIsSeen = true;
  StoreDiscountManager::getInstance()->forget();
  newItems.clear();
}

void QXAssetManager::forget() {
  PurchaseManager::getInstance()->forget();
  StoreDiscountManager::getInstance()->discountedItems.clear();
  forgetPowerPrices();
  storeItems.clear();
  newItems.clear();
}

int QXAssetManager::getPrice(const std::string& kind, int id) const {
  const auto found = state_->catalogue.prices.find(serverItem(kind, id));
  return found == state_->catalogue.prices.end() ? 0 : found->second;
}

bool QXAssetManager::isHiddenItem(const std::string& kind, int id) const {
  const auto found = state_->catalogue.marks.find(serverItem(kind, id));
  return found == state_->catalogue.marks.end() || found->second == Catalogue::Mark::Hidden;
}

bool QXAssetManager::hasEntry(const std::string& kind, int id) const { return state_->catalogue.marks.contains(serverItem(kind, id)); }

int QXAssetManager::getRandomItemWithRange(const std::string& kind, int maxPrice, int minPrice) const {
  const ItemKind* known = findItemKind(kind);
  if (!known || !storeItems.contains(known->word)) return 0;
  std::vector<int> ids = storeItems.at(known->word);
  std::erase_if(ids, [&](int id) {
    const int price = getPrice(kind, id);
    return price < minPrice || price > maxPrice || PurchaseManager::getInstance()->hasItem(kind, id);
  });
  return engine::pick(ids, 0);
}

void QXAssetManager::markNew(const std::string& kind, int id) {
  const Wearable item = serverItem(kind, id);
  const ItemKind* known = kindOf(item);
  if (!known) return;
  std::vector<int>& ids = newItems[known->word];
  const int listed = item.id - known->firstId;
  if (std::ranges::find(ids, listed) == ids.end()) ids.push_back(listed);
}

void QXAssetManager::itemViewed(const std::string& kind, int id) {
  if (std::erase(newItems[kind], id) > 0) itemWasViewed(kind, id) = true;
}

bool QXAssetManager::newItemsAvailable() const {
  return std::ranges::any_of(newItems, [](const auto& ofKind) { return !ofKind.second.empty(); }) ||
         StoreDiscountManager::getInstance()->newDiscountAvailable();
}
