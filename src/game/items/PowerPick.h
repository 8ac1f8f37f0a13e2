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

// Whether a rule of the room gives the power's effect all the time, which makes the power itself useless.
bool givenByRoom(match::Item power, const std::set<RoomFeature>& rules);      // to both players
bool givenToOpponent(match::Item power, const std::set<RoomFeature>& rules);  // to both, or to the opponent alone

// The choice of super powers for one match: what is in stock, what is allowed, what is on.
class PowerPick {
 public:
  explicit PowerPick(PowerRules rules) : rules_(std::move(rules)) {}

  void takeStock(const Json& stock);
  void fillStock();  // plenty of each, for offline play
  int stock(const std::string& key) const;
  void bought(const std::string& key);  // also switches it on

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
