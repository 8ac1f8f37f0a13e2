#pragma once

#include "core/Words.h"

// What the player allows to be done with their data. Asked once in Europe; elsewhere it counts as granted.
class UserConsentManager {
 public:
  static UserConsentManager* getInstance();
  bool didUserGrantPermission() const { return granted; }
  void setPermissionState(bool grant);
  bool isInEurope() const;
  void checkShowPermissionPopupAtSplash(Fn next);  // `next` runs once the question is settled
  void showPermissionPopup(Fn next);               // whatever was answered before

  bool decided = false;
  bool granted = false;

 private:
  UserConsentManager() { init(); }
  void init();
};
