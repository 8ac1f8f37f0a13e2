#include "Start.h"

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
  splashEntered.connect(app, [] { MissionService::get().stale = true; });
}
