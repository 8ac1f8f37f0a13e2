// Counts what the player does towards today's missions. Only this device knows the counts, so it stores them.
#pragma once

#include <array>
#include <vector>

#include "MissionTable.h"

class MissionCounter {
 public:
  void begin(std::vector<DailyMission> drawn);      // with all counts at 0
  void resume(std::vector<DailyMission> assigned);  // with the stored counts, if those are of the same missions

  // The mission that the report has completed, or null.
  const DailyMission* count(DailyMissionEventType type, int amount, const std::string& text);

  // Offline, today's missions aren't known. So a win counts for the stored ones, and `resume` drops it if others run by then.
  static void countOfflineWin();

  static std::array<int, missionsADay> storedTypes();  // of the latest period; -1 = none

  std::vector<DailyMission> missions;  // three, or none
};
