#include "Busy.h"

#include "Delegate.h"
#include "engine/Clock.h"
#include "ui/popups/PopupLoading.h"

namespace {

// One appearance of the overlay. If it is taken down while somebody still holds it, the next `Busy` begins another.
struct Overlay {
  engine::Weak<PopupBase> popup;
  int holds = 0;
};
std::shared_ptr<Overlay> latest;

std::shared_ptr<Overlay> raise() {
  if (!latest || !latest->popup) latest = std::make_shared<Overlay>();
  if (delegate()->hasActiveLostConnectionPopup()) return latest;
  if (!latest->popup) latest->popup = (new PopupLoading)->setUp();
  latest->popup->open();  // which brings an open one to the front
  return latest;
}

}  // namespace

struct BusyHold {
  explicit BusyHold(float longest) : overlay(raise()) {
    ++overlay->holds;
    if (longest > 0) engine::after(alive, longest, [this] { end(); });
  }
  ~BusyHold() { end(); }
  void end() {
    if (ended) return;
    ended = true;
    --overlay->holds;
    if (overlay->holds == 0 && overlay->popup) overlay->popup->destroy();
  }
  const std::shared_ptr<Overlay> overlay;
  bool ended = false;
  engine::Alive alive;
};

Busy::Busy(float longest) : hold_(std::make_shared<BusyHold>(longest)) {}

void Busy::takeDown() {
  if (latest && latest->popup) latest->popup->destroy();
}
