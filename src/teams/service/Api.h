// The player's team, and every request about teams.
#pragma once

#include "TeamManager.h"
