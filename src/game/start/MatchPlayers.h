#pragma once

#include <array>
#include <string>

#include "core/FPlayerStyle.h"
#include "core/Json.h"

struct Match;
struct MatchSetup;
struct Reply;

// The two players: fetches their profiles, and shows them on the figures, the score board and the search screen.
class MatchPlayers {
 public:
  struct Player {
    std::string id{};
    Json data{};  // the profile, as the server told it
    bool dataReady = false;
    int supporters() const { return data.number("user.supporters"); }
    FPlayerStyle style() const;
    float figureScale() const;  // by the size skill
  };

  explicit MatchPlayers(Match& match) : match_(match) {}
  void matchDataCall(const Json& list);
  void reset() { players_ = {}; }
  bool known() const { return players_[0].dataReady && players_[1].dataReady; }
  Player& operator[](int side) { return players_[side == 2]; }

 private:
  bool takeSides(const Json& list);
  void fetchData(int side, int tries);
  void dataCame(int side, const Reply& reply, int tries);
  void dress(int side, const Json& data);
  void showOnSearchScreen(int side, const Json& data);

  Match& match_;
  std::array<Player, 2> players_{};
};

void applyBonus(MatchSetup& setup, int factor);  // makes the prize `factor` times what it was at the start
void takeProfileBalances(const Json& profile);   // stores the user's gold, diamonds and fans, as far as the profile has them
