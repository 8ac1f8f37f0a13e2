// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "rooms/cups/Api.h"
#include "rooms/hosted/Api.h"
#include "rooms/seasons/Api.h"
