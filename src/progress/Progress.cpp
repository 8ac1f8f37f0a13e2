#include "Api.h"

DailyMissionManager* DailyMissionManager::getInstance() {
  static auto* instance = new DailyMissionManager;
  return instance;
}
void DailyMissionManager::loggedOut() {}

EventManager* EventManager::getInstance() {
  static auto* instance = new EventManager;
  return instance;
}
bool EventManager::checkShowCampaign() { return false; }
void EventManager::loggedOut() {}

bool FortuneWheelButton::willShowPopupAtMenu() { return false; }
void FortuneWheelButton::scheduleForgotNotification() {}
void FortuneWheelButton::loggedOut() {}

void TimedBag::scheduleForgotNotification() {}
void TimedBag::loggedOut() {}

bool PopupFortuneWheel::isActive() { return false; }
bool PopupTimedBagOpen::isActive() { return false; }
