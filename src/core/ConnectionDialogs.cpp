// What a lost line shows, and where it leads.
#include <cmath>

#include "Ask.h"
#include "Delegate.h"
#include "GameManager.h"
#include "Stored.h"
#include "Words.h"
#include "engine/Clock.h"
#include "net/ServerManager.h"
#include "net/SocketTCP.h"
#include "scenes/Api.h"
#include "social/Api.h"
#include "ui/DialogSimpleAlert.h"

namespace {

// The dialog goes first, so that the page change does not cut it off.
void leaveFor(const char* page, bool fade) {
  engine::after(engine::page()->alive, .1f, [=] { delegate()->page(page, fade); });
}

}  // namespace

void Delegate::listenToConnection() {
  mainSocket->listenConnection(SocketTCP::Connected, "System", [this] { fetchConfigFromServer(); });
  mainSocket->listenConnection(SocketTCP::CouldNotConnect, "System", [this] { connectionFailed(); });
  mainSocket->listenConnection(SocketTCP::Lost, "System", [this] { connectionLost(); });
  onPush(app, 102, [this](const Reply&) { multiLogin(false); });
  onPush(app, 6005, [](const Reply& push) {
    if (push.whole.has("message")) DialogSimpleAlert::show(push.whole.text("title"), push.whole.text("message"));
  });
  onPush(app, 7106, [this](const Reply& push) {
    if (!featureOn("social") || !push.whole.has("username")) return;
    FriendManager::getInstance()->requestArrived();
    if (pageState == pages::Modes) ModesScene::updateBadges(true);
    if (auto* friends = PopupFriendsNew::getActivePopup()) friends->updateCounts();
    if (pageState == pages::Game || match.tutorialMatch) return;
    DialogSimpleAlert::show(tr("Friend Request"), tr("%s wants to be your friend.", push.whole.text("username")));
  });
}

bool Delegate::hasActiveLostConnectionPopup() const { return connectionErrorPopup || connectionLostPopup; }

bool Delegate::connectionIsOthersBusiness() const {
  return offline || ServerManager::getInstance()->connecting() || hasActiveLostConnectionPopup() || match.tutorialMatch ||
         pageState == pages::Splash || pageSwitching;
}

void Delegate::connectionFailed() {
  if (connectionIsOthersBusiness()) return;
  GameManager::getInstance()->hideLoading();
  auto* alert = (new DialogSimpleAlert)->setUp();
  alert->setTitle(tr("Connection Error"));
  alert->setMessage(tr("Connection with the server could not be established."));
  alert->setButtonTitle(tr("Try Again"));
  alert->onClose([this](PopupBase*) {
    connectionErrorPopup = nullptr;
    leaveFor("Splash", false);
  });
  connectionErrorPopup = alert;
  alert->openAndForget();
}

void Delegate::connectionLost() {
  if (connectionIsOthersBusiness() || inBackground || multiLoginShowing) return;
  if (justResumed && pageState != pages::Game) return page("Splash", false);
  GameManager::getInstance()->hideLoading();
  connectionLostPopup = DialogSimpleAlert::show(tr("Connection Lost"), tr("The connection to the server was lost."), [this] {
    connectionLostPopup = nullptr;
    leaveFor("Splash", true);
  });
}

void Delegate::multiLogin(bool fromSplash) {
  if (pageState == pages::Register || (pageState == pages::Splash && !fromSplash) || match.tutorialMatch || multiLoginShowing) return;
  multiLoginShowing = true;

  // Counted, so that two devices do not throw each other out for ever.
  Stored<double> until("multiLoginEnableTime"), tries("multiLoginTryCount");
  const double now = std::floor(engine::epochSeconds());
  if (until < now) {
    until = now + 120;
    tries = 1;
  } else if (tries < 3) {
    tries = tries + 1;
  }
  mainSocket->killSocket();
  engine::post(engine::guard(app, [this, fromSplash] {
    DialogSimpleAlert::show(tr("Logged on Another Device"), tr("An account can not log on from multiple devices at the same time."),
                            [this, fromSplash] {
                              engine::after(engine::page()->alive, .1f, [this, fromSplash] {
                                multiLoginShowing = false;
                                page(fromSplash ? "Intro" : "Splash", true);
                              });
                            });
  }));
}
