// All that the rest of the game may know of this feature.
#pragma once

#include "teams/bags/Api.h"
#include "teams/chat/Api.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "teams/weekend/Api.h"

void startTeams();  // at launch: resets what belongs to the account when that ends
