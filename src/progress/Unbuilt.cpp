#include "Api.h"

DailyMissionManager* DailyMissionManager::getInstance() {
  static auto* instance = new DailyMissionManager;
  return instance;
}
void DailyMissionManager::fetchMissionData(Fn done, bool) { engine::fire(done); }
void DailyMissionManager::loggedOut() {}

EventManager* EventManager::getInstance() {
  static auto* instance = new EventManager;
  return instance;
}
void EventManager::fetchEvents(bool, Fn done) { engine::fire(done); }
bool EventManager::checkShowCampaign() { return false; }
void EventManager::loggedOut() {}

void FortuneWheelButton::showPopupAtMenu() {}
bool FortuneWheelButton::willShowPopupAtMenu() { return false; }
void FortuneWheelButton::scheduleForgotNotification() {}
void FortuneWheelButton::loggedOut() {}

void TimedBag::checkTimedBagAtLogin(Fn next) { engine::fire(next); }
void TimedBag::scheduleForgotNotification() {}
void TimedBag::loggedOut() {}

bool PopupFortuneWheel::isActive() { return false; }
bool PopupTimedBagOpen::isActive() { return false; }

void DailyMissionManager::handleEvent(DailyMissionEventType, int, const std::string&) {}
bool DailyMissionManager::isNewMissionAchived() { return false; }
void openMissions(Fn closed) { engine::fire(closed); }

void EventManager::checkIfCompletedEvent(EventType, Fn done) { engine::fire(done); }
void EventManager::fetchEventDataForVarnholtIfRequired(Fn done) { engine::fire(done); }

void TimedBag::bagCountChanged() {}
void TimedBag::updateBagCountIfNecessary() {}
bool TimedBag::canReceiveBalls() { return false; }
void TimedBag::receiveBall(int, Fn done) { engine::fire(done); }

Node* addWheelButton(Node* in, Place place, float) { return in->add<Node>(place); }
