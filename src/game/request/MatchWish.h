// The settings of a private match, and how often a player may ask for one.
#pragma once

#include <array>

#include "core/Json.h"
#include "core/MatchSetup.h"

namespace command {
inline constexpr int requestMatch = 5800;
inline constexpr int matchRequestRejected = 5807;  // a push
}  // namespace command

struct MatchWish {
  struct Mode {
    const char* title;
    int league;
  };
  static constexpr std::array<Mode, 6> modes{{{"Default", leagueId::amateur},
                                              {"Bomb", leagueId::bomb},
                                              {"Fire Ball", leagueId::fireball},
                                              {"Arena", leagueId::noPowers},
                                              {"Chaos", leagueId::chaos},
                                              {"Random Item", leagueId::randomItem}}};
  static constexpr std::array bets{0, 1000, 2500, 5000};

  int stadium = 1;  // 2: the large one
  int bet = 0;
  int league = 0;
  int seconds = 90;
  int wins = 3;
  int goalArea = 100;  // percent
  int ball = 1;

  Body request(const std::string& friendId) const;  // with an empty id it goes to the team's wall
};

bool countRequestTo(const std::string& friendId);  // false: that friend has been asked often enough for now
void forgetMatchRequests();

void noteBet();
double betCooldown();  // seconds until the next bet may be offered
