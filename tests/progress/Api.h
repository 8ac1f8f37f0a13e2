// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/prizes/Api.h"
#include "progress/social/Api.h"
#include "progress/wheel/Api.h"
