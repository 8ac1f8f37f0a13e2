// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "social/boards/Api.h"
#include "social/friends/Api.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
