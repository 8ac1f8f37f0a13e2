#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "core/MatchSetup.h"
#include "match/Rules.h"

class Json;

// What a match allows.
struct PowerRules {
  static PowerRules ofComingMatch();

  int slots = 0;
  bool storeHasMore = false;  // "Extra Power" would add a slot
  std::set<std::string> barred{};
};

// A rule of the room has the same effect all the time, for both or only for the opponent: the power is worth nothing there.
bool givenByRoom(match::Item power, const std::set<RoomFeature>& rules);
bool givenToOpponent(match::Item power, const std::set<RoomFeature>& rules);

// The choice of super powers for one match: what is in stock, what is allowed, what is on.
class PowerPick {
 public:
  explicit PowerPick(PowerRules rules) : rules_(std::move(rules)) {}

  void takeStock(const Json& stock);
  void fillStock();  // offline there is no lack
  int stock(const std::string& key) const;
  void bought(const std::string& key);  // it is on then

  bool isItemDisabled(const std::string& key) const { return rules_.barred.contains(key); }
  bool hasFreeSlot() const { return int(selected_.size()) < rules_.slots; }
  std::string whyNoMore() const;

  bool isOn(const std::string& key) const;
  void switchOn(const std::string& key) { selected_.push_back(key); }
  void switchOff(const std::string& key) { std::erase(selected_, key); }
  const std::vector<std::string>& selected() const { return selected_; }
  void remember() const;  // for `rememberedPowers`

 private:
  PowerRules rules_;
  std::map<std::string, int> stock_;
  std::vector<std::string> selected_;
};
