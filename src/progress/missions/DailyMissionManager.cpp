#include <algorithm>

#include "Api.h"
#include "MissionBanner.h"
#include "MissionService.h"
#include "core/Delegate.h"
#include "scenes/home/Api.h"

DailyMissionManager* DailyMissionManager::getInstance() {
  static DailyMissionManager instance;
  return &instance;
}

void DailyMissionManager::fetchMissionData(Fn done, bool assignIfNone) {
  MissionService::get().fetch([done](bool) { engine::fire(done); }, assignIfNone);
}

void DailyMissionManager::handleEvent(DailyMissionEventType type, int amount, const std::string& text) {
  if (delegate()->offline && type == DailyMissionEventType::WinOfflineMatches) return MissionCounter::countOfflineWin();
  MissionService& service = MissionService::get();
  if (!service.switchedOn() || service.remainingTimeToFinish() <= 0) return;
  if (const DailyMission* completed = service.today.count(type, amount, text)) {
    service.newMissionAchieved = true;
    showMissionBanner(*completed);
    ModesScene::updateMissionsBadge();
  }
}

bool DailyMissionManager::hasMission(DailyMissionEventType type) const {
  return std::ranges::any_of(MissionService::get().today.missions,
                             [type](const DailyMission& mission) { return mission.type == type && !mission.completed; });
}

engine::Deadline DailyMissionManager::nextMissions() const { return MissionService::get().nextMissions(); }

int DailyMissionManager::notificationCount() const {
  const MissionService& service = MissionService::get();
  const auto& missions = service.today.missions;
  if (service.newMissionsSet) return missionsADay;
  if (missions.empty()) return service.remainingTimeToFinish() > service.shortestPeriod ? missionsADay : 0;
  return int(std::ranges::count_if(missions, &DailyMission::holdsGold));
}

bool DailyMissionManager::isNewMissionAchived() { return std::exchange(MissionService::get().newMissionAchieved, false); }
