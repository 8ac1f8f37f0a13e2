// Tells of a completed mission: it drops in from the top of whatever page is running.
#pragma once

#include "MissionTable.h"

void showMissionBanner(const DailyMission& mission);
