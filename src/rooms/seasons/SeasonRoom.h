// The card of one league of the season.
#pragma once

#include "RoomCard.h"

struct LeagueColors {
  Color face, edge;
};
LeagueColors leagueColors(const std::string& background);  // a style's name, "event", or "red,green,blue"

bool hasOutgrownAmateurs();  // the player has too many fans for the free room

class SeasonRoom : public RoomCard {
 public:
  SeasonRoom(const Json& league, bool sponsored);

 private:
  bool addSponsor();  // true while its reward is still to be won
};
