#pragma once

#include "FacebookManager.h"
#include "GameServicesManager.h"

void openFacebookReward(bool connectedBefore, int gold);
