#include "PurchaseManager.h"

#include <algorithm>

#include "ItemKinds.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "engine/Clock.h"

namespace {

constexpr int videosAtMost = 3;
constexpr int videoWindow = 3 * 3600;  // seconds

// The oldest comes first; 0 = not used yet.
Stored<double> videoWatchTime(int slot) { return Stored<double>(Of::Account, sformat("videoWatchTimeForItem%d", slot)); }

bool belongsToEverybody(const Wearable& item) {
  const ItemKind* kind = kindOf(item);
  return kind && (kind->isNone(item.id) || item.id == 0 || (kind->is("head") && item.id == 1));
}

}  // namespace

PurchaseManager* PurchaseManager::getInstance() {
  static auto* instance = new PurchaseManager;
  return instance;
}

bool PurchaseManager::hasItem(const std::string& kind, int id) const {
  const Wearable item = serverItem(kind, id);
  return belongsToEverybody(item) || owned_.contains({item.kind, item.id});
}

void PurchaseManager::purchaseItem(const std::string& kind, int id) {
  const Wearable item = serverItem(kind, id);
  if (kindOf(item)) owned_.emplace(item.kind, item.id);
}

void PurchaseManager::loadPurchasesFromJSON(const Json& reply) {
  // Ignores a malformed list, because if nothing were owned, the next change of outfit would take everything off. A missing list may mean
  // an empty one, so it counts as received, but removes nothing.
  const bool leftOut = reply.isObject("result") && !reply.has("result.purchases");
  if (!leftOut && !reply.isArray("result.purchases")) return;
  listHasCome_ = true;
  if (!leftOut) owned_.clear();
  for (const Json& ofKind : reply.array("result.purchases"))
    for (const Json& id : ofKind.array("purchase")) purchaseItem(ofKind.text("object"), id.number(""));
  for (const Json& watched : reply.array("result.watched_video_products"))
    setCompletedVideoCountForItem(watched.text("object"), watched.number("objectid"), watched.number("watchedCount"));
}

void PurchaseManager::forget() {
  listHasCome_ = false;
  owned_.clear();
  rewardedVideoItems.clear();
}

void PurchaseManager::addRewardedVideoItem(RewardedVideoItem item) { rewardedVideoItems.try_emplace({item.kind, item.id}, item); }

int PurchaseManager::requiredVideoCountForItem(const std::string& kind, int id) const {
  const auto found = rewardedVideoItems.find({kind, id});
  return found == rewardedVideoItems.end() ? 0 : found->second.requiredCount;
}

int PurchaseManager::completedVideoCountForItem(const std::string& kind, int id) const {
  const auto found = rewardedVideoItems.find({kind, id});
  return found == rewardedVideoItems.end() ? 0 : found->second.completedCount;
}

void PurchaseManager::setCompletedVideoCountForItem(const std::string& kind, int id, int count) {
  constexpr int mostVideos = 9999;
  const auto found = rewardedVideoItems.find({kind, id});
  if (found != rewardedVideoItems.end()) found->second.completedCount = std::clamp(count, 0, mostVideos);
}

void PurchaseManager::videoWatchedForItem(const std::string& kind, int id) {
  setCompletedVideoCountForItem(kind, id, completedVideoCountForItem(kind, id) + 1);

  std::vector<double> times;
  for (int slot = 0; slot < videosAtMost; ++slot)
    if (const double time = videoWatchTime(slot); time != 0) times.push_back(time);
  times.push_back(engine::wholeEpochSeconds());
  if (times.size() > videosAtMost) times.erase(times.begin());
  times.resize(videosAtMost);

  StoreTogether together;
  for (int slot = 0; slot < videosAtMost; ++slot) videoWatchTime(slot) = times[size_t(slot)];
}

int PurchaseManager::nextVideoTime() const {
  if (videoWatchTime(videosAtMost - 1).get() == 0) return 0;
  return int(std::max(0., videoWindow - engine::secondsSince(videoWatchTime(0))));
}
