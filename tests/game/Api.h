// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "game/figure/Api.h"
#include "game/hud/Api.h"
#include "game/items/Api.h"
#include "game/live/Api.h"
#include "game/page/Api.h"
#include "game/request/Api.h"
#include "game/skills/Api.h"
#include "game/stadium/Api.h"
