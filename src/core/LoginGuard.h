// Two devices with one account would throw each other out for ever. After too many such clashes the automatic login rests.
#pragma once

class LoginGuard {
 public:
  static void countClash();
  static bool allows();  // starts the rest when it is due
};
