#include "Api.h"
#include "core/Ask.h"
#include "core/Signals.h"

void startProgress() {
  accountPutAside.connect(app, [] {
    TimedBag::loggedOut();
    FortuneWheelButton::loggedOut();
    EventManager::getInstance()->loggedOut();
  });
  accountEnded.connect(app, [] { DailyMissionManager::getInstance()->loggedOut(); });
}
