// All that the rest of the game may know of this feature.
#pragma once

#include "store/ads/Api.h"
#include "store/boosters/Api.h"
#include "store/campaigns/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/page/Api.h"
#include "store/seasonal/Api.h"

void startStore();  // at launch: hears pushes, and resets what belongs to the account when that ends
