#include "Api.h"
#include "ui/Make.h"

DailyMissionManager* DailyMissionManager::getInstance() {
  static auto* instance = new DailyMissionManager;
  return instance;
}
void DailyMissionManager::fetchMissionData(Fn done, bool) { engine::fire(done); }
void DailyMissionManager::loggedOut() {}
void DailyMissionManager::handleEvent(DailyMissionEventType, int, const std::string&) {}
bool DailyMissionManager::isNewMissionAchived() { return false; }
bool DailyMissionManager::hasMission(DailyMissionEventType) const { return false; }
int DailyMissionManager::notificationCount() const { return 0; }
void openMissions() {}

EventManager* EventManager::getInstance() {
  static auto* instance = new EventManager;
  return instance;
}
void EventManager::fetchEvents(bool, Fn done) { engine::fire(done); }
void EventManager::loggedOut() {}
bool EventManager::isEventActive() const { return false; }
bool EventManager::isEventActive(EventType) const { return false; }
double EventManager::getSecondsLeft() const { return 0; }
void EventManager::checkIfCompletedEvent(EventType, Fn done) { engine::fire(done); }
void EventManager::checkIfCompletedCurrentEvent(Fn done) { engine::fire(done); }
void EventManager::showEventCompletedPopup(const std::string&, int, Fn done) { engine::fire(done); }
void EventManager::showSeasonCampaign() {}
void EventManager::showEventCampaign() {}
bool EventManager::checkShowCampaign() { return false; }
ButtonImage* addRewardButton(PopupBase*, Fn) { return nullptr; }

void PopupFortuneWheel::showWheel(Wheel) {}
void PopupFortuneWheel::spinSpecialWheelForFree(Fn done) { engine::fire(done); }
bool PopupFortuneWheel::isActive() { return false; }
void FortuneWheelButton::setUp(float height) { wheelButton = addButton(this, {.height = height}, "button/wheel.png", {}); }
void FortuneWheelButton::updateActiveButton() {}
void FortuneWheelButton::showPopupAtMenu() {}
void FortuneWheelButton::doNotShowPopupAtMenu() {}
bool FortuneWheelButton::willShowPopupAtMenu() { return false; }
void FortuneWheelButton::scheduleForgotNotification() {}
void FortuneWheelButton::loggedOut() {}
FortuneWheelButton* addWheelButton(Node* in, Place place, float height) {
  auto* button = in->add<FortuneWheelButton>(place);
  button->setUp(height);
  return button;
}

void TimedBag::setUp(float) {}
void TimedBag::setUp() {}
void TimedBag::checkTimedBagAtLogin(Fn next) { engine::fire(next); }
void TimedBag::scheduleForgotNotification() {}
void TimedBag::loggedOut() {}
void TimedBag::bagCountChanged() {}
void TimedBag::updateBagCountIfNecessary() {}
bool TimedBag::canReceiveBalls() { return false; }
void TimedBag::receiveBall(int, Fn done) { engine::fire(done); }
bool PopupTimedBagOpen::isActive() { return false; }
void openSummerBag(std::string, int) {}
