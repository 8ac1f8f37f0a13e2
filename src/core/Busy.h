#pragma once

#include <memory>

// The loading overlay stays while a copy lives. `longest` is a last resort in seconds; 0 = none.
class Busy {
 public:
  explicit Busy(float longest = 30);
  void end() { hold_.reset(); }
  static void takeDown();  // even if somebody holds it, because something more important has to be seen

 private:
  std::shared_ptr<struct BusyHold> hold_;
};
