// Keeps the bag's clock in step with the server, and plans its reminders.
#pragma once

#include "BagClock.h"
#include "core/Stored.h"
#include "core/Words.h"

struct BagService {
  static BagService& get();
  static Stored<bool> arrivalShown() { return Stored<bool>(Of::Account, "TMDBGDATA"); }  // of the present bag

  void fetch(std::function<void(bool taken)> done);
  void scheduleBagNotification() const;

  BagClock clock;
  bool loginCheckPending = false;  // the login has just asked, so the first home page needn't
};
