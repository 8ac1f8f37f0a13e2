// Push notifications, and the way to the bonuses for a player who comes back.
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
  void showAvailableNotifications();  // those held back during a match; home page and lobby call it when they are ready

  // ---- Reminders by this device. They do nothing, because nothing here could show them.
  void scheduleNotification(const std::string& /*key*/, const std::string& /*text*/, int /*delayMinutes*/, bool) {}
  void unscheduleNotification(const std::string& /*key*/) {}
  void unscheduleAllNotifications() {}

  // ---- Coming back: see ComeBacks.h
  static void daysSinceLastLogin(double days);  // call it at each login
  static void setComeBackNotifications();       // whenever the home page is built

  void putAccountAside();

 private:
  void showNotification(const std::string& payload, bool live);

  mutable std::mutex tokenMutex;
  Push push_;
  std::vector<std::string> pendingPushes;
  std::map<std::string, std::string> actions;
};
