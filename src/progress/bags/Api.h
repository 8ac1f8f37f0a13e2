#pragma once

#include "core/Words.h"

class PopupTimedBagOpen {
 public:
  static bool isActive();
};

class TimedBag {
 public:
  static void loggedOut();
  static void checkTimedBagAtLogin(Fn next);
  static void scheduleForgotNotification();
  static void bagCountChanged();
  static void updateBagCountIfNecessary();
  static bool canReceiveBalls();
  static void receiveBall(int count, Fn done);
};
