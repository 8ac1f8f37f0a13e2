#include "NotificationManager.h"

#include "ComeBacks.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "net/SocketTCP.h"
#include "social/friends/Commands.h"

NotificationManager* NotificationManager::getInstance() {
  static auto* instance = new NotificationManager;
  return instance;
}

void NotificationManager::pushNotificationTokenReceived(const std::string& token, const std::string& playerId) {
  {
    std::lock_guard hold(tokenMutex);
    push_ = {token, playerId};
  }
  // If there is no connection yet, it registers by itself once there is.
  if (Delegate::isInitialized()) delegate()->mainSocket->registerSocket();
}

NotificationManager::Push NotificationManager::push() const {
  std::lock_guard hold(tokenMutex);
  return push_;
}

void NotificationManager::pushNotificationReceived(const std::string& payload, bool) {
  if (Delegate::isInitialized() && delegate()->pageState != pages::Game) return showNotification(payload, true);
  std::lock_guard hold(tokenMutex);
  pendingPushes.push_back(payload);
}

void NotificationManager::showAvailableNotifications() {
  std::vector<std::string> held;
  {
    std::lock_guard hold(tokenMutex);
    held.swap(pendingPushes);
  }
  for (const std::string& payload : held) showNotification(payload, false);
}

// A notification's `action` is the number of the command that caused it.
void NotificationManager::showNotification(const std::string& payload, bool live) {
  const Json notice = Json::parse(Json::parse(payload).text("aps.data"));
  const int action = notice.number("action");
  if (action == command::matchRequested) {
    const Body request{{"userid", notice.text("data.userid")}, {"username", notice.text("data.username")}};
    delegate()->onReceiveMatchRequest(Json::parse(request.text()), true, live);
  } else if (action == command::addFriend && (delegate()->pageState == pages::Intro || delegate()->pageState == pages::Splash)) {
    // The notification has started the game. The activity may report it only after the intro, when the title is open.
    delegate()->openNewFriends = true;
  }
}

void NotificationManager::openedFromNotification(const std::string& payload) {
  const Json members = Json::parse(payload);
  std::lock_guard hold(tokenMutex);
  actions.clear();
  for (const std::string& name : members.keys())
    if (members.isText(name)) actions[name] = members.text(name);
}

std::map<std::string, std::string> NotificationManager::getActions() const {
  std::lock_guard hold(tokenMutex);
  return actions;
}

void NotificationManager::clearActions() {
  std::lock_guard hold(tokenMutex);
  actions.clear();
}

void NotificationManager::daysSinceLastLogin(double days) { ComeBacks::get().cameBackAfter(days); }

void NotificationManager::setComeBackNotifications() { ComeBacks::get().homePageBuilt(); }

void NotificationManager::putAccountAside() {
  std::lock_guard hold(tokenMutex);
  pendingPushes.clear();
}
