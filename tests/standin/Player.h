#pragma once

#include <map>
#include <set>
#include <string>

namespace standin {

class Archive;

struct Money {
  int gold = 0, diamonds = 0;
  void keep(Archive& archive);
  bool operator==(const Money&) const = default;
};

enum class Presence { Away, Online, Busy };

// What several subjects read of a player. Each subject stores the rest itself, by the player's id.
class Player {
 public:
  struct Team {
    int id = 0;  // 0 = none
    std::string name{};
    int icon = 0;
    void keep(Archive& archive);
  };

  const Money& money() const { return money_; }
  bool canPay(Money price) const;
  [[nodiscard]] bool pay(Money price);  // all or nothing
  void give(Money gain);
  void startWith(Money money) { money_ = money; }  // for seeds and tests

  std::string idText() const { return std::to_string(id); }
  void keep(Archive& archive);

  int id = 0;
  std::string name, country = "TR";
  std::string password;  // none: the first login sets it

  bool resident = false;               // played by the server
  Presence presence = Presence::Away;  // only of a resident; `World::presence` knows it of everybody

  int firstSeason = 1;
  int supporters = 100, points = 0;
  int wins = 0, draws = 0, losses = 0;
  int average = 0;          // goals scored less goals taken
  std::string lastMatches;  // the latest last: '0' lost, '1' drawn, '2' won

  std::map<std::string, int> outfit{{"headid", 1},   {"yakaid", 1},   {"kramponid", 1}, {"sapkaid", 0},
                                    {"gozlukid", 0}, {"kuyrukid", 0}, {"kombinid", 0}};
  std::map<std::string, int> skills{{"move", 1}, {"jump", 1}, {"kick", 1}, {"scale", 1}};  // the levels in play
  std::map<std::string, int> powers;                                                       // in stock, by name
  std::map<std::string, double> timed;  // boosters and stadium items ("x2_gold", "stadiumDrum"): the moment each ends
  int jerseyColor = 1;
  bool specialBundle = false;

  std::set<int> friends;
  Team team;

 private:
  Money money_{5000, 200};
};

}  // namespace standin
