// Announces a completed mission, with a banner that drops in from the top of the page.
#pragma once

#include "MissionTable.h"

void showMissionBanner(const DailyMission& mission);
