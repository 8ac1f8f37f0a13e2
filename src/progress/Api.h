#pragma once

#include "core/Words.h"

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();
  void fetchMissionData(Fn done, bool assignIfNone);
  void loggedOut();
};

class EventManager {
 public:
  static EventManager* getInstance();
  void fetchEvents(bool force, Fn done = {});
  bool checkShowCampaign();
  void loggedOut();
};

class PopupFortuneWheel {
 public:
  static bool isActive();
};
class PopupTimedBagOpen {
 public:
  static bool isActive();
};

class FortuneWheelButton {
 public:
  static void showPopupAtMenu();  // the next home page opens the wheel
  static bool willShowPopupAtMenu();
  static void scheduleForgotNotification();
  static void loggedOut();
};

class TimedBag {
 public:
  static void checkTimedBagAtLogin(Fn next);
  static void scheduleForgotNotification();
  static void loggedOut();
};
