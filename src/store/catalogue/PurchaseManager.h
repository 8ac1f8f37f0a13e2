// The items that the player owns, and his progress with those that videos unlock. The server has the last word on both.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

class Json;

struct RewardedVideoItem {
  std::string kind{};  // as the server names it
  int id = 0;
  int requiredCount = 0;
  int completedCount = 0;
};

class PurchaseManager {
 public:
  static PurchaseManager* getInstance();

  bool hasItem(const std::string& kind, int id) const;  // knows "mask" and "yaka", too
  bool hasCombine(int id) const { return hasItem("kombin", id); }
  void purchaseItem(const std::string& kind, int id);
  void loadPurchasesFromJSON(const Json& reply);
  bool listHasCome() const { return listHasCome_; }  // before that, what the player has bought doesn't count as owned
  void forget();

  void addRewardedVideoItem(RewardedVideoItem item);
  void clearRewardedVideoItemData() { rewardedVideoItems.clear(); }
  bool isRewardedVideoItem(const std::string& kind, int id) const { return rewardedVideoItems.contains({kind, id}); }
  int requiredVideoCountForItem(const std::string& kind, int id) const;
  int completedVideoCountForItem(const std::string& kind, int id) const;
  void setCompletedVideoCountForItem(const std::string& kind, int id, int count);
  void videoWatchedForItem(const std::string& kind, int id);
  int nextVideoTime() const;  // seconds to wait; 0 = now

 private:
  using Name = std::pair<std::string, int>;
  std::set<Name> owned_;
  bool listHasCome_ = false;
  std::map<Name, RewardedVideoItem> rewardedVideoItems;
};
