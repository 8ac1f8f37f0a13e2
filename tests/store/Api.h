// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "store/ads/Api.h"
#include "store/boosters/Api.h"
#include "store/campaigns/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/page/Api.h"
#include "store/seasonal/Api.h"
