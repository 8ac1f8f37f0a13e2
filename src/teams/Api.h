// All that the rest of the game may know of this feature.
#pragma once

#include "teams/service/Api.h"

void startTeams();  // at launch: hears pushes, and resets what belongs to the account when that ends
