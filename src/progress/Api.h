#pragma once

#include "core/Words.h"

void startProgress();  // at launch: hears pushes, and resets what belongs to the account when that ends

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();
  void fetchMissionData(Fn done, bool assignIfNone);
};

class EventManager {
 public:
  static EventManager* getInstance();
  void fetchEvents(bool force, Fn done = {});
  bool checkShowCampaign();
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
};

class TimedBag {
 public:
  static void checkTimedBagAtLogin(Fn next);
  static void scheduleForgotNotification();
};
