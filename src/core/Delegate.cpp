#include "Delegate.h"

#include "Bridge.h"
#include "ControllerLink.h"
#include "Stored.h"
#include "UserSettings.h"
#include "Words.h"
#include "net/SocketTCP.h"
#include "rooms/Api.h"
#include "ui/Dialogs.h"

namespace {
Delegate* instance = nullptr;
}

Delegate* Delegate::getInstance() {
  if (!instance) (new Delegate)->start();
  return instance;
}

bool Delegate::isInitialized() { return instance; }

Delegate::Delegate() { instance = this; }

void Delegate::start() {
  nativeAdsDisabled = Stored<bool>("NATIVE_DISABLED");
  static ControllerLink link;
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
  latencySum += ms >= 250 ? number("globalPacketLossLatency") : ms;
  ++latencyCount;
}

void Delegate::moveLayer(Vec2 to, Fn done) {
  Node* layer = currentPage->children().front();
  layer->stop(keyboardMove);
  keyboardMove = layer->run(engine::sequence(engine::moveTo(to, .1f), engine::call([this, done] {
                                               keyboardMove = 0;
                                               engine::fire(done);
                                             })));
}

void Delegate::keyboardOpened(float v) {
  keyboardClosing = false;
  keyboardOpen = true;
  if (1_h > v) moveLayer({.5_w, 1_h - v / 2}, {});
}

void Delegate::keyboardDismissed() {
  if (!currentPage || currentPage->children().empty()) return;
  keyboardOpen = false;
  if (std::exchange(keyboardClosing, true)) return;
  moveLayer({.5_w, .5_h}, [this] { keyboardClosing = false; });
  Bridge::getInstance()->hideNavigation();
}
