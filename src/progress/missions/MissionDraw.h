// Picks the three missions of a new period: the more a player has completed, the harder and the better paid.
#pragma once

#include <array>
#include <vector>

#include "MissionTable.h"

struct MissionDraw {
  static constexpr int fullExperience = 60;

  int totalMissionsCount = 0;
  std::array<int, missionsADay> previousTypes{-1, -1, -1};
  int secondsLeft = 0;  // of the period
  bool lastCupCompleted = false;

  std::vector<DailyMission> from(std::vector<DailyMission> table) const;
  DailyMission scaled(DailyMission mission) const;  // to the player's experience
};
