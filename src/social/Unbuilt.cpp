#include "Api.h"

FriendManager* FriendManager::getInstance() {
  static auto* instance = new FriendManager;
  return instance;
}
PopupBase* FriendManager::openFriendPopup(bool) { return nullptr; }
void FriendManager::getFriendRequestCount(std::function<void(int)>) {}
void FriendManager::addFriend(const std::string&) {}
void FriendManager::requestArrived() {}
void FriendManager::init() {}
void FriendManager::clearData() {}
void updateFriendCounts() {}

NotificationManager* NotificationManager::getInstance() {
  static auto* instance = new NotificationManager;
  return instance;
}
void NotificationManager::pushNotificationReceived(const std::string&, bool) {}
void NotificationManager::openedFromNotification(const std::string&) {}
void NotificationManager::pushNotificationTokenReceived(const std::string& token, const std::string& playerId) {
  std::lock_guard hold(tokenMutex);
  push_ = {token, playerId};
}
NotificationManager::Push NotificationManager::push() const {
  std::lock_guard hold(tokenMutex);
  return push_;
}
void NotificationManager::showAvailableNotifications() {}
void NotificationManager::setComeBackNotifications() {}
void openNews(int) {}

PopupBase* openLeaderboard(const std::string&, const std::string&) { return nullptr; }
PopupBase* openLeaderboardAsTab() { return nullptr; }
PopupBase* openFanBoard(const std::string&) { return nullptr; }
PopupBase* openChampions() { return nullptr; }
PopupBase* openMatchHistory(const std::string&, const std::string&) { return nullptr; }

void showUserProfile(const std::string&) {}
void closeUserProfile() {}
