#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "progress/bags/BagService.h"
#include "progress/missions/MissionService.h"
#include "progress/wheel/WheelService.h"

void startProgress() {
  accountPutAside.connect(app, [] {
    TimedBag::loggedOut();
    FortuneWheelButton::loggedOut();
    EventManager::getInstance()->loggedOut();
    MissionService::get().forget();
  });
  accountEnded.connect(app, [] {
    DailyMissionManager::getInstance()->loggedOut();
    BagService::arrivalShown().erase();
    WheelService::freeSpecialSpinPending().erase();
  });
}
