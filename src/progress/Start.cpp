#include "Start.h"

#include <algorithm>

#include "core/Ask.h"
#include "core/Signals.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/missions/MissionService.h"
#include "progress/wheel/Api.h"

void startProgress() {
  accountPutAside.connect(app, [] {
    TimedBag::loggedOut();
    FortuneWheelButton::loggedOut();
    EventManager::getInstance()->loggedOut();
    MissionService::get().forget();
  });
  // A claim that was on its way counts as collected here, and may never have arrived. Without one the list stays, since nothing is counted
  // while a busy server doesn't name it anew.
  splashEntered.connect(app, [] {
    std::vector<DailyMission>& missions = MissionService::get().today.missions;
    if (std::ranges::any_of(missions, &DailyMission::collected)) missions.clear();
  });
}
