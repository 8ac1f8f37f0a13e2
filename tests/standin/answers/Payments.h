// Gold for diamonds, and the receipts of the test store.
#pragma once

#include <map>
#include <set>
#include <string>

#include "standin/Subject.h"

namespace standin {

class Payments : public Subject {
 public:
  explicit Payments(World& world);
  void keep(Archive& archive) override;
  bool hasBought(const Player& player, const std::string& product) { return products_[player.id].contains(product); }

  // Once for each receipt. Diamond packets are given here; whoever sells something else gives it, and may add to the result.
  engine::Signal<Player&, const std::string& /*product*/, Body& /*result*/> paid;

 private:
  Json configured(const std::string& key) const;
  Answer buyGold(const Call& call);
  Answer takeReceipt(const Call& call);

  std::map<std::string, int> payers_;              // by signed data
  std::map<int, std::set<std::string>> products_;  // by player
};

}  // namespace standin
