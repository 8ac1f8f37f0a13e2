// The catalogue of what a player can wear: what the store lists, at which price, what is new, and where the pictures lie.
// Wherever a kind is asked for, "mask" with a mask's own id and "yaka" for the shirt will do.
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

  void fetchStoreData(Progress progress = {});  // with the owned items, again and again until it is there; ends with (false, 100)
  void eraseFetchStoreDataCallback();
  bool parse150(const std::string& reply);  // false: it is none, and the last good one stays
  bool parseFromCache();
  void countryChanged();  // other items, other discounts
  void forget();          // what memory holds of the account

  int getPrice(const std::string& kind, int id) const;  // 0 = none
  bool isHiddenItem(const std::string& kind, int id) const;
  bool hasEntry(const std::string& kind, int id) const;  // on sale or not: tells which parts a complete outfit has
  int getRandomItemWithRange(const std::string& kind, int maxPrice, int minPrice) const;  // not owned; 0 = none

  void markNew(const std::string& kind, int id);
  void itemViewed(const std::string& kind, int id);
  bool newItemsAvailable() const;

  std::string getActorTextureFileFromCache(const std::string& path);  // "player/head/5.png"; "nothing.png" where there is none

  Lists storeItems;       // in the store's order
  Lists randomLookItems;  // the ten cheapest of "head", "forma" and "krampon"
  Lists newItems;
  bool textureMissing = false;  // the figure clears it and tries again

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
