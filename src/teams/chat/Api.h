#pragma once

#include "core/Words.h"

void closeTeamChat();
