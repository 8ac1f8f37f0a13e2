#include "Api.h"
#include "Commands.h"
#include "WheelService.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "progress/events/Api.h"
#include "social/news/Api.h"
#include "ui/Counters.h"
#include "ui/Make.h"

namespace {

constexpr int twoDays = 2 * 24 * 60;  // minutes

std::string readyText() {
  return tr(engine::pick<const char*>({"Free wheel is ready! Come and spin now.", "Free Wheel is ready for you! Spin now and get a gift!",
                                       "Free Wheel is ready for you to spin!", "Free wheel is waiting for you!"},
                                      ""));
}

std::string forgotText() {
  return engine::roll(2) ? tr("You forgot to spin the wheel! Come and spin it now!")
                         : tr("Hey! You forgot to spin the Free Wheel. Spin now and get a gift!");
}

void remindOfWheel(const std::string& text, int minutes) {
  NotificationManager::getInstance()->scheduleNotification("FortuneWheel", text, minutes, true);
}

void dropWheelReminders() { NotificationManager::getInstance()->unscheduleNotification("FortuneWheel"); }

bool onHomePage() { return delegate()->pageState == pages::Modes; }

}  // namespace

FortuneWheelButton* addWheelButton(Node* in, Place place, float height) {
  auto* button = in->add<FortuneWheelButton>(std::move(place));
  button->setUp(height);
  return button;
}

void FortuneWheelButton::setUp(float height) {
  WheelService& service = WheelService::get();
  wheelButton = addButton(this, {.height = height, .name = "wheelButton"}, "button/wheel.png", {});
  if (delegate()->offline) {
    wheelButton->disable();
    wheelButton->setOpacity(100);
    return;
  }
  service.activeButton = this;
  wheelButton->onTap([&service](ButtonImage*) {
    service.showAtMenu = false;  // the player has opened it before the page could
    service.open();
    Bridge::getInstance()->reportGAIEvent("Menu", "Wheel Button", "");
  });
  if (service.opensAtMenu() && onHomePage()) {
    GameManager::getInstance()->popupShownAtMenu = true;
    engine::after(alive, .5f, [this] { openAtMenu(); });
  }
  if (service.wheelStateReceived) createBadge();
  fetchData();
}

void FortuneWheelButton::openAtMenu() {
  WheelService& service = WheelService::get();
  if (!onHomePage() || !service.opensAtMenu()) return;
  service.showAtMenu = false;
  GameManager::getInstance()->popupShownAtMenu = true;
  service.openedAtMenu = true;
  service.open();
}

void FortuneWheelButton::fetchData() {
  const auto answered = [this](const Reply& reply) {
    WheelService& service = WheelService::get();
    if (reply.ok && reply.result.isObject()) {
      service.takeSpinStatus(reply.result);
      dropWheelReminders();
      if (const int seconds = reply.result.number("spinTime"); seconds > 0) {
        remindOfWheel(readyText(), seconds / 60 + 1);
        remindOfWheel(forgotText(), seconds / 60 + 1 + twoDays);
      }
    }
    if (service.wheelStateReceived) createBadge();
  };
  ask(alive, command::spinStatus, {}, answered, {.anyStatus = true});
}

void FortuneWheelButton::clearBadge() {
  if (badge_) std::exchange(badge_, nullptr)->remove();
}

void FortuneWheelButton::createBadge() {
  clearBadge();
  if (WheelService::get().freeSpinsLeft > 0)
    addSpinCount();
  else if (onHomePage())
    addCountdown();
}

void FortuneWheelButton::addSpinCount() {
  const float s = getSceneScale();
  const Place place{.at = onHomePage() ? Vec2{12_u, 14_u} * s * s : Vec2{15_u, 16_u} * s};
  auto* badge = wheelButton->holder->add<Badge>(place, s * (onHomePage() ? 14_u : 20_u));
  badge->show(WheelService::get().freeSpinsLeft);
  badge_ = badge;
}

void FortuneWheelButton::addCountdown() {
  WheelService& service = WheelService::get();
  const float height = wheelButton->size().y;
  badge_ = wheelButton->holder->add<Node>({.at = {-.85f * height, .025f * height}, .z = -10, .name = "wheelCountdown"});
  const auto makeWay = [badge = badge_](float = 0) { badge->visible(!EventManager::getInstance()->isEventActive()); };
  makeWay();  // for the event's button
  badge_->run(engine::eachFrame(makeWay));
  Sprite* plate = badge_->add<Sprite>({.height = .35f * height}, "popup/fortuneWheel/timeBg.png");
  plate->opacity(150);
  const float width = plate->box().w;
  countdown(addText(badge_, {.at = {-.42f * width, 0}, .anchor = engine::corner::left}, "",
                    look(.3f * height, ink::white, "coolvetica.ttf").plain().within(.66f * width)),
            service.nextSpin, 0);
  engine::after(badge_->alive, service.whenToAskAgain(), [this] {
    if (!PopupFortuneWheel::isActive()) fetchData();  // otherwise the wheel fetches it when it closes
  });
}

void FortuneWheelButton::updateActiveButton() {
  if (FortuneWheelButton* button = WheelService::get().activeButton.get()) button->fetchData();
}

void FortuneWheelButton::showPopupAtMenu() { WheelService::get().showAtMenu = true; }

void FortuneWheelButton::doNotShowPopupAtMenu() { WheelService::get().showAtMenu = false; }

bool FortuneWheelButton::willShowPopupAtMenu() { return WheelService::get().opensAtMenu() && delegate()->featureOn("wheel"); }

void FortuneWheelButton::scheduleForgotNotification() {
  const WheelService& service = WheelService::get();
  if (!service.wheelStateReceived || service.freeSpinsLeft < 1) return;
  dropWheelReminders();
  remindOfWheel(forgotText(), 60 + engine::roll(60));
  remindOfWheel(forgotText(), twoDays);
}

void FortuneWheelButton::loggedOut() { WheelService::get().forget(); }
