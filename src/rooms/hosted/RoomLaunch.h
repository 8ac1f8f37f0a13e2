// Sets up a match from the server's message: one in the room that the player is in, or somebody else's to watch.
#pragma once

#include <string>

#include "core/Json.h"
#include "core/MatchSetup.h"

MatchSetup roomMatchSetup(const Json& push);
MatchSetup watchedMatchSetup(const Json& result);

int leagueOfMode(const std::string& mode);  // the league with the same rules as a game mode
int powerSlotsOf(const Json& rules);
bool powerAllowedBy(const Json& rules, const std::string& key);
