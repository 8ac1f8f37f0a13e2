// All that the rest of the game may know of this feature.
#pragma once

#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/prizes/Api.h"
#include "progress/social/Api.h"
#include "progress/wheel/Api.h"

void startProgress();  // at launch: resets what belongs to the account when that ends
