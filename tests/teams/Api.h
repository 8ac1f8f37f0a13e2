// All fronts of the feature, for tests. The game itself includes the one it needs.
#pragma once

#include "teams/bags/Api.h"
#include "teams/chat/Api.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "teams/wall/Api.h"
#include "teams/weekend/Api.h"
