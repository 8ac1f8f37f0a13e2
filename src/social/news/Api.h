#pragma once

#include <mutex>
#include <string>

#include "core/Words.h"

class NotificationManager {
 public:
  static NotificationManager* getInstance();
  void pushNotificationReceived(const std::string& payload, bool flag);
  void openedFromNotification(const std::string& payload);
  void pushNotificationTokenReceived(const std::string& token, const std::string& playerId);
  // Reminders of this device: there is nobody here who would show them.
  void scheduleNotification(const std::string& /*key*/, const std::string& /*text*/, int /*delayMinutes*/, bool) {}
  void unscheduleNotification(const std::string& /*key*/) {}
  void unscheduleAllNotifications() {}
  double daysSinceLastLogin = 0;

  struct Push {
    std::string token, playerId;
  };
  Push push() const;  // any thread

 private:
  mutable std::mutex lock_;
  Push push_;
};
