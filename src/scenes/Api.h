// All that the rest of the game may know of this feature.
#pragma once

#include "scenes/home/Api.h"
#include "scenes/lobby/Api.h"
#include "scenes/title/Api.h"

void startScenes();  // at launch: resets what belongs to the account when that ends
