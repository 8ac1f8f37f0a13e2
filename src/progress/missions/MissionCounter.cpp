#include "MissionCounter.h"

#include <algorithm>

#include "core/Stored.h"
#include "core/Sums.h"

namespace {

Stored<int> storedCount(size_t position) {
  return Stored<int>(Of::Account, sformat("DailyMission%dCurrentStep", position), 0, Key::Scrambled);
}
Stored<int> storedType(size_t position) { return Stored<int>(Of::Account, sformat("previousMission_%d", position), -1); }

void markCompleted(DailyMission& mission) {
  mission.completed = true;
  mission.progress = mission.goal;
}

}  // namespace

std::array<int, missionsADay> MissionCounter::storedTypes() { return {storedType(0), storedType(1), storedType(2)}; }

void MissionCounter::begin(std::vector<DailyMission> drawn) {
  missions = std::move(drawn);
  StoreTogether together;
  for (size_t i = 0; i < missionsADay; ++i) storedCount(i) = 0;
  for (size_t i = 0; i < missions.size(); ++i) storedType(i) = int(missions[i].type);
}

void MissionCounter::resume(std::vector<DailyMission> assigned) {
  if (std::ranges::equal(storedTypes(), assigned, {}, {}, [](const DailyMission& mission) { return int(mission.type); }))
    missions = std::move(assigned);
  else
    begin(std::move(assigned));
  for (size_t i = 0; i < missions.size(); ++i) {
    DailyMission& mission = missions[i];
    mission.progress = std::max(0, storedCount(i).get());
    if (mission.collected || mission.progress >= mission.goal) markCompleted(mission);
  }
}

void MissionCounter::countOfflineWin() {
  for (size_t i = 0; i < missionsADay; ++i)
    if (storedType(i) == int(DailyMissionEventType::WinOfflineMatches)) storedCount(i) = saturatedSum(storedCount(i), 1);
}

const DailyMission* MissionCounter::count(DailyMissionEventType type, int amount, const std::string& text) {
  const auto mission = std::ranges::find_if(
      missions, [&](const DailyMission& open) { return open.type == type && !open.completed && tr(open.paramText) == tr(text); });
  if (mission == missions.end() || amount < 1) return nullptr;

  const int64_t sum = int64_t(mission->progress) + amount;
  const bool exactly = type == DailyMissionEventType::WinSeasonByGoalDifference;
  if (exactly ? sum == mission->target : sum >= mission->target)
    markCompleted(*mission);
  else if (!mission->singleEvent)
    mission->progress = int(sum);
  storedCount(size_t(mission - missions.begin())) = mission->progress;
  return mission->completed ? &*mission : nullptr;
}
