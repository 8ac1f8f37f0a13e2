#include "BagService.h"

#include "Api.h"
#include "Commands.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "social/news/Api.h"

namespace {

void remindOfBag(const std::string& text, int minutes) {
  NotificationManager::getInstance()->scheduleNotification("TimedBag", text, minutes, true);
}

void dropBagReminder() { NotificationManager::getInstance()->unscheduleNotification("TimedBag"); }

std::string either(const char* one, const char* other) { return tr(engine::roll(2) ? one : other); }

}  // namespace

BagService& BagService::get() {
  static auto* service = new BagService;
  return *service;
}

void BagService::fetch(std::function<void(bool)> done) {
  const auto answered = [this, done](const Reply& reply) { engine::fire(done, reply.ok && clock.take(reply.result)); };
  ask(account, command::bagState, {}, answered, {.anyStatus = true});
}

void BagService::scheduleBagNotification() const {
  dropBagReminder();
  if (clock.ready()) return;
  const std::string news = either("Hey! Your Suprise Bag is ready!", "Surprise Bag is ready!");
  const std::string task = either("Win %i matches and earn surprise gifts!", "Get %i wins and earn surprise gifts!");
  const bool withTask = engine::roll(3) != 0;
  const std::string text =
      withTask ? news + " " + sformat(task, clock.bagCompletionGoalLimit) : tr("Your surprise bag is ready! What do you waiting for?");
  remindOfBag(text, int(clock.readyAt.left() / 60) + 1);
}

void TimedBag::checkTimedBagAtLogin(Fn next) {
  BagService& service = BagService::get();
  service.clock = {};
  if (!delegate()->featureOn("timedBag")) return engine::fire(next);
  service.fetch([&service, next](bool taken) {
    service.loginCheckPending = taken;
    engine::fire(next);
  });
}

void TimedBag::bagCountChanged() {
  BagClock& clock = BagService::get().clock;
  if (clock.ready()) clock.countChanged = true;
}

void TimedBag::updateBagCountIfNecessary() {
  BagService& service = BagService::get();
  if (service.clock.filling() && service.clock.countChanged) service.fetch({});
}

bool TimedBag::canReceiveBalls() { return BagService::get().clock.filling(); }

void TimedBag::scheduleForgotNotification() {
  if (!BagService::get().clock.full()) return;
  dropBagReminder();
  remindOfBag(either("Oops! Surprise Bag is ready and you forgot to unlock it!", "You forgot to open your bag! Come and open it now!"),
              60 + engine::roll(60));
}

void TimedBag::loggedOut() { BagService::get() = {}; }
