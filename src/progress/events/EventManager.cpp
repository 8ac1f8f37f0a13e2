#include <cmath>

#include "Api.h"
#include "Commands.h"
#include "EventActions.h"
#include "PopupEventShowReward.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "engine/App.h"
#include "progress/prizes/PrizeNode.h"
#include "progress/wheel/Api.h"
#include "store/boosters/Api.h"
#include "store/campaigns/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

// In minutes.
constexpr int eventFreshFor = 15;
constexpr int campaignCheckPause = 5;
constexpr int seasonCampaignPause = 360;  // before the same picture shows again
constexpr int eventCampaignPause = 60;

// Rewards that aren't shown as a prize.
constexpr const char* specialSpin = "SpecialWheel";
constexpr const char* sponsor = "varnholt";

// True at most once in each pause.
bool takeTurn(double& lastCheck) {
  if (engine::minutesSince(lastCheck) <= campaignCheckPause) return false;
  lastCheck = engine::wholeEpochMinutes();
  return true;
}

Color roomColor(const Json& event, int number) {
  const auto part = [&](char letter) { return uint8_t(event.number("eventRoomColor" + to_string(number) + letter)); };
  return {part('R'), part('G'), part('B'), number == 4 ? part('A') : uint8_t(255)};
}

}  // namespace

EventManager* EventManager::getInstance() {
  static auto* instance = new EventManager;
  return instance;
}

void EventManager::loggedOut() { *this = {}; }

bool EventManager::isEventActive() const { return eventActive && getSecondsLeft() >= 1; }

bool EventManager::isEventActive(EventType kind) const { return isEventActive() && type == kind; }

double EventManager::getSecondsLeft() const { return std::ceil(endTime.at - engine::seconds()); }

// ---- The running event

void EventManager::fetchEvents(bool force, Fn done) {
  const bool loggingIn = delegate()->pageState == pages::Splash;
  const bool fresh =
      force ? std::exchange(skipNextForcedFetch, false) && !loggingIn : engine::minutesSince(lastFetchMinutes) < eventFreshFor;
  if (fresh || delegate()->offline) return engine::fire(done);
  lastFetchMinutes = 0;  // so that the next call asks again if this one fails
  if (!fetch_.join(account, std::move(done))) return;
  ask(account, command::runningEvent, {}, [this, force, loggingIn](const Reply& reply) {
    if (reply.ok) takeReply(reply.result);
    if (!force) checkIfCompletedCurrentEvent();
    skipNextForcedFetch = loggingIn && reply.ok && isEventActive();
    fetch_.end();
  });
}

void EventManager::takeReply(const Json& result) {
  lastFetchMinutes = engine::wholeEpochMinutes();
  lastSeasonCampaignCheck = lastEventCampaignCheck = 0;
  const auto picture = [&](const char* large, const char* small) {
    return delegate()->isHD() || !result.has(large) ? result.text(large) : result.text(small, result.text(large));
  };
  eventCampaignPicture = picture("image-hd", "image");
  seasonCampaignPicture = picture("reward-hd", "reward-image");
  const bool announced = !result.text("eventType").empty();
  if (!announced && eventCampaignPicture == seasonCampaignPicture) eventCampaignPicture.clear();
  eventActive = announced && !eventCampaignPicture.empty();
  if (eventActive) takeEvent(result);
}

void EventManager::takeEvent(const Json& result) {
  showButton = result.flag("showButton");
  eventProgress = result.text("eventProgress");
  eventCompleted = result.flag("eventCompleted");
  // It's another event if it isn't completed yet, or ends at another time; up to a minute may be due to slow replies.
  if (!eventCompleted || std::abs(result.number("remainingSeconds") - getSecondsLeft()) > 60) rewardNamed_ = false;
  endTime = engine::Deadline::in(result.number("remainingSeconds"));
  buttonAction = {};
  if (const std::optional<EventAction> known = eventActionOf(result)) {
    type = known->type;
    buttonAction = known->action;
    buttonText = result.text("customButtonString", tr(known->buttonText));
    if (type == EventRoom) takeEventRoom(result);
  } else {
    eventActive = false;
  }
}

void EventManager::takeEventRoom(const Json& result) {
  eventRoomSide = result.text("eventRoomSide");
  eventRoomOnlyRealPlayers = result.flag("eventRoomOnlyRealPlayers", eventRoomOnlyRealPlayers);
  eventRoomColor1 = roomColor(result, 1);
  eventRoomColor2 = roomColor(result, 2);
  const bool allFour = result.has("eventRoomColor3R");
  eventRoomColor3 = allFour ? roomColor(result, 3) : Color{0, 0, 0};
  eventRoomColor4 = allFour ? roomColor(result, 4) : Color{255, 255, 255, 125};
}

// ---- Its reward

void EventManager::checkIfCompletedEvent(EventType kind, Fn done) {
  if (!isEventActive(kind) || rewardNamed_) return engine::fire(done);
  const auto answered = [this, done, page = Alive::Token(engine::page()->alive),
                         wanted = Alive::Token(PopupManager::getInstance()->wanted)](const Reply& reply) {
    const bool waits = page && wanted;  // whether the player is still on this page, and no new match has begun
    const std::string rewardType = reply.ok ? reply.result.text("rewardType") : "";
    if (undecided(reply)) {  // the server may have granted any reward
      GameManager::fetchProfileData();
      SpecialProductManager::getInstance()->getSpecialProductData(true);
    }
    if (rewardType.empty()) {
      if (waits) engine::fire(done);
      return;
    }
    eventCompleted = rewardNamed_ = true;
    const int rewardValue = reply.result.number("rewardValue");
    if (waits) {
      showEventCompletedPopup(rewardType, rewardValue, done);
    } else if (rewardType == specialSpin) {
      PopupFortuneWheel::keepSpecialSpin();
    } else if (rewardType != sponsor) {
      takeUnseen({rewardType, rewardValue});
    }
  };
  // Not `.spends`, because only the answer names the prize: if it gets lost, it must be requested again. The server pays only once.
  ask(account, command::completeEvent, {}, answered, {.overlay = bool(done)});
}

void EventManager::checkIfCompletedCurrentEvent(Fn done) { checkIfCompletedEvent(type, std::move(done)); }

void EventManager::showEventCompletedPopup(const std::string& rewardType, int rewardValue, Fn done) {
  if (rewardType == sponsor) {
    openCampaign(false, "", CampaignMode(rewardValue), std::move(done));
  } else if (rewardType == specialSpin) {
    sound("correct.wav");
    // Passes a callback even if `done` is empty, because without one the wheel would open again.
    PopupFortuneWheel::spinSpecialWheelForFree([done] { engine::fire(done); });
  } else {
    openPopup<PopupEventShowReward>(Prize{rewardType, rewardValue})->onClose([done](PopupBase*) { engine::fire(done); });
  }
}

// ---- Campaigns

void EventManager::showSeasonCampaign() {
  if (!seasonCampaignPicture.empty()) openCampaign(false, seasonCampaignPicture);
}

void EventManager::showEventCampaign() {
  if (!eventCampaignPicture.empty()) openCampaign(true, eventCampaignPicture, CampaignMode(getActiveVarnholtCampaign()));
}

bool EventManager::checkShowSeasonCampaign() {
  if (seasonCampaignPicture.empty() || !takeTurn(lastSeasonCampaignCheck)) return false;
  Stored<double> shownAt(Of::Account, "last_seasonCampaignShowTimeMinutes");
  Stored<std::string> shown(Of::Account, "last_seasonCampaignURL");
  if (engine::minutesSince(shownAt) <= seasonCampaignPause && shown.get() == seasonCampaignPicture) return false;
  shownAt = engine::wholeEpochMinutes();
  shown = seasonCampaignPicture;
  showSeasonCampaign();
  return true;
}

bool EventManager::checkShowEventCampaign() {
  if (eventCampaignPicture.empty() || (isEventActive() && eventCompleted) || !takeTurn(lastEventCampaignCheck)) return false;
  Stored<std::string> shown(Of::Account, "last_eventCampaignURL");
  if (engine::minutesSince(lastEventCampaignShow) <= eventCampaignPause && shown.get() == eventCampaignPicture) return false;
  lastEventCampaignShow = engine::wholeEpochMinutes();
  shown = eventCampaignPicture;
  showEventCampaign();
  return true;
}

bool EventManager::checkShowCampaign() { return checkShowEventCampaign() || checkShowSeasonCampaign(); }
