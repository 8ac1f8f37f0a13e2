// What the server's line says on any page: that it is lost, that somebody logged in elsewhere, messages, friends' requests.

#include "account/login/Api.h"
#include "core/Ask.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/LoginGuard.h"
#include "core/Words.h"
#include "engine/Clock.h"
#include "net/SocketTCP.h"
#include "net/servers/ServerManager.h"
#include "scenes/home/Api.h"
#include "social/friends/Api.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

engine::Weak<DialogSimpleAlert> matchLineAlert;

// Ends everything that could close or cover this dialog, because it is the player's only way off the dead line.
DialogSimpleAlert* showWayOut(std::string title, std::string message, const char* page, bool fade) {
  constexpr float seenToGo = .1f;  // seconds
  cancelLaunch();
  Busy::takeDown();
  if (matchLineAlert) matchLineAlert->destroy();
  auto* alert = DialogSimpleAlert::show(std::move(title), std::move(message), [=] { delegate()->leaveFor(page, fade, seenToGo); });
  alert->popup->rank(Popup::Rank::vital);
  return alert;
}

// Whether somebody else tells the player, like `makeConnection`, or the page where servers are chosen.
bool othersTellOfIt() {
  const auto* d = delegate();
  return d->offline || d->match.tutorialMatch || d->pageState == pages::Splash || d->isCutOff() ||
         ServerManager::getInstance()->connecting();
}

void connectionFailed() {
  if (othersTellOfIt()) return;
  auto* alert = showWayOut(tr("Connection Error"), tr("Connection with the server could not be established."), "Splash", false);
  alert->setButtonTitle(tr("Try Again"));
  delegate()->connectionErrorPopup = alert;
}

void connectionLost() {
  auto* d = delegate();
  if (othersTellOfIt() || d->inBackground) return;
  // Shows no dialog after a while in the background, because nobody is surprised then.
  if (d->justResumed && d->pageState != pages::Game && !d->pageSwitching) return d->page("Splash", false);
  std::string message = tr("The connection to the server was lost.");
  if (matchLineAlert) message = matchLineAlert->messageLabel->text() + "\n" + message;  // the player has hardly read it
  d->connectionLostPopup = showWayOut(tr("Connection Lost"), std::move(message), "Splash", true);
}

// Shows it again until the player has closed it, because a match may begin at any moment and take its page away.
void showServerMessage(const std::string& title, const std::string& message) {
  constexpr float pageChange = 1;  // seconds
  auto again = [=] { showServerMessage(title, message); };
  if (delegate()->pageSwitching) return void(engine::after(app, 0, again));
  auto read = std::make_shared<bool>(false);
  DialogSimpleAlert::show(title, message, [read] { *read = true; })->popup->onDestroy([=](Popup*) {
    if (!*read) engine::after(app, pageChange, again);
  });
}

void tellOfFriendRequest(const std::string& username) {
  const auto* d = delegate();
  if (!d->featureOn("social") || username.empty()) return;
  FriendManager::getInstance()->requestArrived();
  ModesScene::updateBadges(true);
  updateFriendCounts();
  if (d->pageState != pages::Game && !d->match.tutorialMatch)
    DialogSimpleAlert::show(tr("Friend Request"), tr("%s wants to be your friend.", username));
}

}  // namespace

void Delegate::listenToConnection() {
  mainSocket->listenConnection(SocketTCP::Connected, "System", [this] { fetchConfigFromServer(); });
  mainSocket->listenConnection(SocketTCP::CouldNotConnect, "System", connectionFailed);
  mainSocket->listenConnection(SocketTCP::Lost, "System", connectionLost);
  onPush(app, command::loggedOnElsewhere, [this](const Reply&) { multiLogin(false); }, {.raw = true});  // whatever it carries
  onPush(app, command::serverMessage, [](const Reply& push) {
    const std::string message = push.whole.text("message");
    if (!message.empty()) showServerMessage(push.whole.text("title"), message);
  });
  onPush(app, command::friendRequested, [](const Reply& push) { tellOfFriendRequest(push.whole.text("username")); });
}

bool Delegate::hasActiveLostConnectionPopup() const { return connectionErrorPopup || connectionLostPopup; }

bool Delegate::isCutOff() const { return hasActiveLostConnectionPopup() || multiLoginShowing || wayOut_.running(); }

void Delegate::giveUpLine() {
  if (isCutOff()) return;
  if (isSessionOnlyKey()) return connectionLost();  // keeps the session, because the title goes on with it
  mainSocket->killSocket();
  mainSocket->triggerEventConnection(SocketTCP::Lost);
}

void Delegate::tellOfMatchLine(const std::string& title, const std::string& message) {
  if (!isCutOff()) matchLineAlert = DialogSimpleAlert::show(title, message);
}

void Delegate::multiLogin(bool fromSplash) {
  if (pageState == pages::Register || (pageState == pages::Splash && !fromSplash) || match.tutorialMatch || multiLoginShowing) return;
  multiLoginShowing = true;
  LoginGuard::countClash();
  mainSocket->killSocket();
  showWayOut(tr("Logged on Another Device"), tr("An account can not log on from multiple devices at the same time."),
             fromSplash ? "Intro" : "Splash", true);
}
