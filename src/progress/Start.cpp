#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"
#include "progress/missions/MissionService.h"

void startProgress() {
  accountPutAside.connect(app, [] {
    TimedBag::loggedOut();
    FortuneWheelButton::loggedOut();
    EventManager::getInstance()->loggedOut();
    MissionService::get().forget();
  });
}
