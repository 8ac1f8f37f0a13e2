#include "core/Delegate.h"

#include <algorithm>

#include "ControllerLink.h"
#include "core/Bridge.h"
#include "core/Page.h"
#include "core/UserSettings.h"
#include "net/SocketTCP.h"
#include "rooms/hosted/Api.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupConfirm.h"

namespace {
Delegate* instance = nullptr;
}

Delegate* Delegate::getInstance() {
  if (!instance) (new Delegate)->start();  // the constructor sets `instance`, because `start` already uses `delegate()`
  return instance;
}

bool Delegate::isInitialized() { return instance; }

Delegate::Delegate() { instance = this; }

void Delegate::start() {
  static auto& link = *new ControllerLink;  // for good: the connections' threads ask it to the very end
  mainSocket = std::make_unique<SocketTCP>(link);
  mainSocket->init(true);
  PlayerRooms::getInstance()->listen(mainSocket.get());
  listenToMatchRequests();
  listenToConnection();
}

int Delegate::entryBalance() const {
  auto* settings = UserSettings::getInstance();
  return match.entryInDiamonds ? settings->getDiamond() : settings->getGold();
}

void Delegate::newGlobalLantency(int ms) {
  constexpr int asGoodAsLost = 250;
  latencySum += ms >= asGoodAsLost ? number("globalPacketLossLatency") : ms;
  ++latencyCount;
}

void Delegate::movePage(float y, Fn done) {
  Page* page = Page::current();
  if (!page) return;
  page->root()->stop(keyboardMove);
  auto arrived = [this, done] {
    keyboardMove = 0;
    engine::fire(done);
  };
  keyboardMove = page->root()->run(engine::sequence(engine::moveTo({.5_w, y}, .1f), engine::call(arrived)));
}

void Delegate::keyboardOpened(float v) {
  keyboardClosing = false;
  keyboardOpen = true;
  if (engine::keyboardOnScreen) movePage(std::max(.5_h, 1_h - v / 2));
}

void Delegate::keyboardDismissed() {
  if (!Page::current()) return;
  keyboardOpen = false;
  if (std::exchange(keyboardClosing, true)) return;
  movePage(.5_h, [this] { keyboardClosing = false; });
  Bridge::getInstance()->hideNavigation();
}
