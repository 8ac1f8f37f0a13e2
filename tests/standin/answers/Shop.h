// The store: the catalogue, who owns what, and all that is bought with gold or diamonds.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "standin/Subject.h"

namespace standin {

// Items are named as in the server's messages: a mask is "gozluk" from 101 on, the shirt "forma".
class Shop : public Subject {
 public:
  using Item = std::pair<std::string, int>;

  explicit Shop(World& world);
  void keep(Archive& archive) override;

  void offerBargains();  // the demonstration's
  void giveItem(const Player& player, const std::string& kind, int id);
  bool owns(const Player& player, const std::string& kind, int id);
  void extend(Player& player, const std::string& timed, double seconds);  // a booster or a stadium item

  std::map<Item, int> prices;        // in place of the packaged ones
  std::map<Item, int> discounts;     // percent
  std::map<Item, int> videosNeeded;  // to get an item that isn't sold

 private:
  struct Wardrobe {
    std::map<std::string, std::set<int>> owned;
    std::map<std::string, std::map<int, int>> watched;
    void keep(Archive& archive);
  };

  Wardrobe& wardrobeOf(const Player& player);
  const Json& packaged();
  int priceOf(const Item& item);
  Body powerPrices();
  Answer catalogue();
  Answer ownedItems(const Call& call);
  Answer buyItem(const Call& call);
  Answer watchVideo(const Call& call, const Item& item);
  Answer buyPowerPack(const Call& call);
  Answer specialProduct(const Call& call);
  Answer specialTimes(const Call& call);

  Json packaged_;
  std::map<int, Wardrobe> wardrobes_;  // by player
};

Body balancesOf(const Player& player);  // "gold" and "diamond"
Answer tooPoorFor(Money price);         // in the words that the game knows

}  // namespace standin
