#include "WheelService.h"

#include <algorithm>

#include "Commands.h"
#include "WheelScreen.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/prizes/OutOfStep.h"
#include "ui/popups/PopupManager.h"

namespace {

const char* spinTypeOf(SpinTicket ticket) {
  if (isForSpecialWheel(ticket)) return "special";
  return ticket == SpinTicket::Video ? "video" : "normal";
}

bool readPrizes(const std::vector<Json>& sections, WheelPrizes& prizes) {
  if (sections.size() < prizes.size()) return false;
  for (size_t i = 0; i < prizes.size(); ++i) prizes[i] = {sections[i].text("type"), sections[i].number("value", 1)};
  return true;
}

}  // namespace

void PopupFortuneWheel::showWheel(Wheel inFront) {
  if (!delegate()->featureOn("wheel")) return;
  WheelService::get().wheelToShow = inFront;
  WheelService::get().open();
}

void PopupFortuneWheel::spinSpecialWheelForFree(Fn done) {
  if (delegate()->featureOn("wheel"))
    WheelService::get().grantSpecialSpin(std::move(done));
  else
    engine::fire(done);
}

void PopupFortuneWheel::keepSpecialSpin() {
  if (delegate()->pageState == pages::Modes) return spinSpecialWheelForFree();
  WheelService::freeSpecialSpinPending() = true;
}

bool PopupFortuneWheel::isActive() { return WheelScreen::getActivePopup(); }

WheelService& WheelService::get() {
  static auto* service = new WheelService;
  return *service;
}

void WheelService::forget() {
  opening_.renew();
  *this = {};
}

// First collects a running event's reward, because it may be a spin.
void WheelService::open() {
  opening_.renew();
  EventManager* events = EventManager::getInstance();
  const auto kind = events->isEventActive(EventManager::SpinFreeWheel) ? EventManager::SpinFreeWheel : EventManager::SpinSpecialWheel;
  events->checkIfCompletedEvent(kind, engine::guard(opening_, [this] { fetchData(); }));
}

void WheelService::fetchData() {
  const auto answered = [this](const Reply& reply) {
    if (!reply.ok || !takeData(reply.result)) {
      refused({.error = reply.error}, tr("Info"));
      openedAtMenu = false;
      return engine::fire(std::exchange(afterSpinCallback_, {}));
    }
    openWithDataHeld();
    if (activeButton) activeButton->createBadge();
  };
  const Done ifWanted = engine::guard(PopupManager::getInstance()->wanted, engine::guard(opening_, answered));
  ask(engine::page()->alive, command::wheel, Body::literal("{}"), ifWanted, {.overlay = true, .anyStatus = true});
}

void WheelService::openWithDataHeld() {
  if (const WheelScreen* screen = WheelScreen::getActivePopup(); screen && screen->isCommitted()) return;
  WheelScreen::dismiss();
  openPopup<WheelScreen>();
}

bool WheelService::takeData(const Json& result) {
  if (!readPrizes(result.array("spins.normal"), freePrizes) || !readPrizes(result.array("spins.special"), specialPrizes)) return false;
  dailySpinCount = result.number("dailySpin");
  specialSpinPrice = std::max(0, result.number("specialWheelDiamond"));
  videoSpinAvailable = result.flag("videoWatchForSpin");
  takeSpinStatus(result.object("spinstatus"));
  return true;
}

void WheelService::takeSpinStatus(const Json& status) {
  wheelStateReceived = true;
  freeSpinsLeft = std::max(0, status.number("spinRight"));
  nextSpin = engine::Deadline::in(std::max(0, status.number("spinTime")));
}

// A server that keeps saying "now" and has no spin is asked after growing pauses.
engine::Deadline WheelService::whenToAskAgain() {
  if (nextSpin.left() <= 0) return engine::Deadline::in(overdue_.next());
  overdue_.reset();
  return nextSpin;
}

bool WheelService::opensAtMenu() const { return !delegate()->offline && (showAtMenu || freeSpecialSpinPending()); }

void WheelService::grantSpecialSpin(Fn done) {
  showAtMenu = false;
  freeSpecialSpinPending() = true;
  afterSpinCallback_ = done ? Fn(engine::guard(engine::page()->alive, std::move(done))) : Fn();
  if (const WheelScreen* screen = WheelScreen::getActivePopup(); screen && screen->isCommitted()) return;  // the new spin comes next
  WheelScreen::dismiss();
  opening_.renew();
  fetchData();  // not `open`, which asks for the event's reward: a server that repeats its answer would grant spins for ever
}

void WheelService::spin(SpinTicket ticket, std::function<void(std::optional<Outcome>)> done) {
  const bool special = isForSpecialWheel(ticket);
  const char* type = spinTypeOf(ticket);
  Bridge::getInstance()->reportGAIEvent("Spin", type, "");
  if (ticket == SpinTicket::Granted) freeSpecialSpinPending().erase();
  if (ticket == SpinTicket::Video) extraSpinOffered = false;
  if (ticket == SpinTicket::Free) {
    if (activeButton) activeButton->clearBadge();
    --freeSpinsLeft;
    if (freeSpinsLeft == 0 && videoSpinAvailable) extraSpinOffered = true;
    if (freeSpinsLeft == 0 && !videoSpinAvailable) openOnSpecialWheel = true;
  }

  const auto answered = [this, special, done, prizes = special ? specialPrizes : freePrizes,
                         page = Alive::Token(engine::page()->alive)](Reply reply) {
    const int section = reply.result.number("spinSection", -1);
    reply.ok &= section >= 0 && section < WheelMotion::sections;
    if (!reply.ok) {
      const Fn waiting = std::exchange(afterSpinCallback_, {});
      extraSpinOffered = openOnSpecialWheel = false;
      done({});
      outOfStep(reply, tr("Info"), page);
      if (undecided(reply)) engine::fire(waiting);
      return;
    }
    using enum DailyMissionEventType;
    DailyMissionManager::getInstance()->handleEvent(special ? SpinSpecialWheel : SpinFreeWheel, 1);
    const Prize& listed = prizes[size_t(section)];
    done(Outcome{section, {listed.type, std::clamp(reply.result.number("value", listed.value), 0, 1'000'000'000)}});
  };
  ask(account, command::wheel, {{"spintype", type}}, answered, {.spends = true, .limit = 60});
}

void WheelService::prizeCollected(SpinTicket ticket) {
  if (ticket == SpinTicket::Granted && afterSpinCallback_ && !freeSpecialSpinPending()) return std::exchange(afterSpinCallback_, {})();
  open();
}

void WheelService::followUp() {
  wheelToShow = PopupFortuneWheel::Free;
  const bool greeted = std::exchange(openedAtMenu, false);
  if (DailyMissionManager::getInstance()->isNewMissionAchived()) return openMissions();
  if (!greeted || delegate()->pageState != pages::Modes) return;
  GameManager::getInstance()->popupShownAtMenu = false;
  GameManager::getInstance()->checkShowPopups();
}
