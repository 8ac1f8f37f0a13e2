// All that the rest of the game may know of this feature.
#pragma once

#include "game/figure/Api.h"
#include "game/hud/Api.h"
#include "game/items/Api.h"
#include "game/live/Api.h"
#include "game/page/Api.h"
#include "game/request/Api.h"
#include "game/skills/Api.h"
#include "game/stadium/Api.h"

void startGame();  // at launch: hears pushes, and resets what belongs to the account when that ends
