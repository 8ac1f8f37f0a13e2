// The rooms of the season, the special rooms, and the season's end.
#pragma once

#include "core/Words.h"

// Both lists begin on the card that `delegate()->match.roomType` names.
void openSeasonRooms(Fn willClose = {});
void openSpecialRooms(Fn willClose = {});

// Stores the number of the running season. If it is a new one, shows the results of the last and returns true.
bool checkShowSeasonEnd(int runningSeason);
