// The rooms of the season, the special rooms, and the season's end.
#pragma once

#include "core/Words.h"

// Both lists begin on the card that `delegate()->match.roomType` names.
void openSeasonRooms(Fn willClose = {});
void openSpecialRooms(Fn willClose = {});

// Stores the number of the running season. If that is a new one it shows the end of the last, which fetches its own rank and champion.
bool checkShowSeasonEnd(int runningSeason);
