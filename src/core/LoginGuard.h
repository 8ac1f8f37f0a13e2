// Two devices with one account would throw each other out for ever. After too many such clashes the automatic login pauses for a while.
#pragma once

class LoginGuard {
 public:
  static void countClash();
  static bool allows();  // starts the pause when it is due
};
