#include "Busy.h"

#include "Delegate.h"
#include "Words.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "ui/PopupLoading.h"

namespace {

int holds = 0;
engine::Weak<PopupBase> overlay;

// The overlay follows the count, whatever took it down meanwhile: a page change, a connection dialog, a clean-up.
void show() {
  if (delegate()->hasActiveLostConnectionPopup()) return;
  if (overlay) return overlay->open();
  auto* popup = (new PopupLoading)->setUp();
  overlay = popup;
  popup->open();
}

}  // namespace

struct BusyHold {
  explicit BusyHold(float longest) {
    ++holds;
    show();
    if (longest > 0) engine::after(alive, longest, [this] { end(); });
  }
  ~BusyHold() { end(); }
  void end() {
    if (std::exchange(ended, true) || --holds > 0) return;
    if (overlay) overlay->destroy();
  }
  bool ended = false;
  engine::Alive alive;
};

Busy::Busy(float longest) : hold_(std::make_shared<BusyHold>(longest)) {}
