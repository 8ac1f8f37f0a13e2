#pragma once

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();
  void loggedOut();
};

class EventManager {
 public:
  static EventManager* getInstance();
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
  static bool willShowPopupAtMenu();
  static void scheduleForgotNotification();
  static void loggedOut();
};

class TimedBag {
 public:
  static void scheduleForgotNotification();
  static void loggedOut();
};
