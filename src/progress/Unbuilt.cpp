#include "Api.h"

DailyMissionManager* DailyMissionManager::getInstance() {
  static auto* instance = new DailyMissionManager;
  return instance;
}
void DailyMissionManager::fetchMissionData(Fn done, bool) { engine::fire(done); }

EventManager* EventManager::getInstance() {
  static auto* instance = new EventManager;
  return instance;
}
void EventManager::fetchEvents(bool, Fn done) { engine::fire(done); }
bool EventManager::checkShowCampaign() { return false; }

void FortuneWheelButton::showPopupAtMenu() {}
bool FortuneWheelButton::willShowPopupAtMenu() { return false; }
void FortuneWheelButton::scheduleForgotNotification() {}

void TimedBag::checkTimedBagAtLogin(Fn next) { engine::fire(next); }
void TimedBag::scheduleForgotNotification() {}

bool PopupFortuneWheel::isActive() { return false; }
bool PopupTimedBagOpen::isActive() { return false; }
