// Two devices with one account throw each other out. After too many such clashes the automatic login rests.
#pragma once

class LoginGuard {
 public:
  static bool allows();  // starts the rest when it is due
};
