// Push notifications, and the bonuses for a player who comes back after days.
#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "core/Words.h"

class NotificationManager {
 public:
  static NotificationManager* getInstance();

  // ---- What the activity reports; it arrives on the main thread
  void pushNotificationTokenReceived(const std::string& token, const std::string& playerId);
  void pushNotificationReceived(const std::string& payload, bool /*unused*/);
  void openedFromNotification(const std::string& payload);

  struct Push {
    std::string token;
    std::string playerId;
  };
  Push push() const;  // any thread
  std::map<std::string, std::string> getActions() const;
  void clearActions();
  void showAvailableNotifications();  // those held back during a match: the home page and the lobby call it once they stand

  // ---- Reminders of this device: there is nobody here who would show them.
  void scheduleNotification(const std::string& /*key*/, const std::string& /*text*/, int /*delayMinutes*/, bool) {}
  void unscheduleNotification(const std::string& /*key*/) {}
  void unscheduleAllNotifications() {}

  // ---- Coming back
  void setComeBackNotifications();  // whenever the home page is built
  double daysSinceLastLogin = 0;

  void putAccountAside();
  void eraseAccount();

 private:
  void showNotification(const std::string& payload, bool live);
  void comeBackEarned(int type);

  mutable std::mutex tokenMutex;
  Push push_;
  std::vector<std::string> pendingPushes;
  std::map<std::string, std::string> actions;
  bool comeBackNotificationsSet = false;
};
