// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "scenes/home/Api.h"
#include "scenes/lobby/Api.h"
#include "scenes/title/Api.h"
