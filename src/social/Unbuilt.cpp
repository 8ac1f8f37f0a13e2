#include "Api.h"

FriendManager* FriendManager::getInstance() {
  static auto* instance = new FriendManager;
  return instance;
}
void FriendManager::requestArrived() {}
void FriendManager::clearData() {}

PopupFriendsNew* PopupFriendsNew::getActivePopup() { return nullptr; }
void PopupFriendsNew::updateCounts() {}

NotificationManager* NotificationManager::getInstance() {
  static auto* instance = new NotificationManager;
  return instance;
}
void NotificationManager::pushNotificationReceived(const std::string&, bool) {}
void NotificationManager::openedFromNotification(const std::string&) {}
void NotificationManager::pushNotificationTokenReceived(const std::string& token, const std::string& playerId) {
  std::lock_guard hold(lock_);
  push_ = {token, playerId};
}
NotificationManager::Push NotificationManager::push() const {
  std::lock_guard hold(lock_);
  return push_;
}

void showUserProfile(const std::string&) {}
void closeUserProfile() {}
