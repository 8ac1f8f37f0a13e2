#pragma once

#include "core/Words.h"

class PopupFortuneWheel {
 public:
  static bool isActive();
};

class FortuneWheelButton {
 public:
  static void loggedOut();
  static void showPopupAtMenu();  // the next home page opens the wheel
  static bool willShowPopupAtMenu();
  static void scheduleForgotNotification();
};

Node* addWheelButton(Node* in, Place place, float height);
