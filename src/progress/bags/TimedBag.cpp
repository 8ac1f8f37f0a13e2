#include <cmath>

#include "Api.h"
#include "BagPicture.h"
#include "BagService.h"
#include "TimedBagReveal.h"
#include "core/AudioManager.h"
#include "ui/Counters.h"
#include "ui/Effects.h"
#include "ui/popups/DialogSimpleAlert.h"

using namespace engine;

void TimedBag::setUp(float size) {
  nodeSize_ = size;
  setUp();
}

void TimedBag::setUp() {
  if (PopupTimedBagOpen::isActive()) return;
  BagService& service = BagService::get();
  if (service.clock.dataLoaded) {
    popIn_ = false;
    showBag();
  }
  if (!std::exchange(service.loginCheckPending, false)) refreshAfter(service.clock.dataLoaded ? .3f : 0);
}

void TimedBag::refreshAfter(float seconds) {
  const auto answered = [this](bool taken) {
    if (PopupTimedBagOpen::isActive()) return;
    if (!taken) {
      if (!button) refreshAfter(float(retries_.next()));
      return;
    }
    const BagService& service = BagService::get();
    retries_.reset();
    if (service.clock.ready()) service.arrivalShown() = true;
    service.scheduleBagNotification();
    const bool undisturbed = button && button->busy() && !service.clock.ready();  // it is just falling in
    if (!undisturbed) showBag();
  };
  refresh_.stop();
  refresh_ = after(alive, seconds, [this, answered] { BagService::get().fetch(guard(alive, answered)); });
}

void TimedBag::clear() {
  stopActions();
  removeChildren();
  scale(1);
  button = nullptr;
}

void TimedBag::showBag() {
  clear();
  auto* bag = add<BagPicture>(nodeSize_);
  button = bag;
  if (std::exchange(popIn_, false)) {
    scale(0);
    run(scaleTo(1, .15f, ease::out(2)));
  }
  if (BagService::get().clock.ready())
    showCollecting(*bag);
  else
    showWaiting(*bag);
}

void TimedBag::showWaiting(BagPicture& bag) {
  const Deadline readyAt = BagService::get().clock.readyAt;
  bag.onTap([readyAt](ButtonImage*) {
    DialogSimpleAlert::show(tr("Surprise Bag"),
                            tr("%s left for bag to be ready.", secondsToString(timeIn::twoUnits, int(std::ceil(readyAt.left())))));
  });
  fx::pulse(bag.label, 140, 255, .75f);  // a fainter text would be unreadable on the dark tag
  countdown(bag.label, readyAt, timeIn::shortUnits, [this] {
    sound("but1.wav");
    setUp();
  });
  if (BagService::arrivalShown()) return;
  BagService::arrivalShown() = true;
  bag.arrive();
}

void TimedBag::showCollecting(BagPicture& bag) {
  const BagClock& clock = BagService::get().clock;
  bag.showCount(clock);
  if (clock.full()) {
    bag.run(forever(sequence(scaleTo(Vec2{1.08f, 1}, .16f), scaleTo(Vec2{1, 1.08f}, .16f))));
    bag.onTap([this](ButtonImage*) { openBag(); });
  } else {
    bag.onTap([missing = clock.missingBalls()](ButtonImage*) {
      DialogSimpleAlert::show(tr("Surprise Bag"), tr("Bag will open after you win %i more matches!", missing));
    });
  }
}

void TimedBag::openBag() {
  clear();
  refresh_.stop();
  BagService::arrivalShown() = false;
  openPopup<TimedBagReveal>(guard(alive, [this] { refreshAfter(0); }));
}
