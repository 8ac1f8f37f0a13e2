// The catalogue of what a player can wear: what the store lists, at which price, what is new, and where the pictures lie.
// A kind may also be "mask", with a mask's own id, or "yaka" for the shirt. Only `itemViewed` needs the word of `storeItems`.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class QXAssetManager {
 public:
  using Progress = std::function<void(bool inProgress, float percent)>;
  using Lists = std::map<std::string, std::vector<int>>;  // by "head", "mask", "forma", "krampon", "sapka", "gozluk", "kuyruk", "kombin"

  static QXAssetManager* getInstance();

  void fetchStoreData(Progress progress = {});  // with the owned items; repeats until both have come. `progress` ends with (false, 100)
  void eraseFetchStoreDataCallback();
  bool parse150(const std::string& reply);  // false if it is no catalogue; then the last good one stays
  bool parseFromCache();
  void countryChanged();  // the next catalogue's items and discounts won't count as new
  void forget();          // clears the account's data in memory, not what is stored

  int getPrice(const std::string& kind, int id) const;  // 0 = none
  bool isHiddenItem(const std::string& kind, int id) const;
  bool hasEntry(const std::string& kind, int id) const;  // whether it is listed, on sale or not; an outfit's parts have its id
  int getRandomItemWithRange(const std::string& kind, int maxPrice, int minPrice) const;  // not owned; 0 = none

  void markNew(const std::string& kind, int id);
  void itemViewed(const std::string& kind, int id);
  bool newItemsAvailable() const;

  std::string getActorTextureFileFromCache(const std::string& path);  // "player/head/5.png"; "nothing.png" where there is none

  Lists storeItems;       // in the store's order
  Lists randomLookItems;  // the ten cheapest of "head", "forma" and "krampon"
  Lists newItems;
  bool textureMissing = false;  // a picture wasn't found; the figure clears this, and tries again

 private:
  QXAssetManager();
  ~QXAssetManager();
  bool readCatalogue(const std::string& reply);
  void listItems();
  void judgeNews();
  void orderItems();
  int64_t getPriceForOrder(const std::string& kind, int id) const;

  struct State;
  std::unique_ptr<State> state_;
};
