// Clocks, delayed calls, deadlines and growing pauses.
#pragma once

#include <functional>
#include <memory>

#include "Life.h"

namespace engine {

double seconds();            // steady, goes on in the background: intervals, latency, drag speed
double epochSeconds();       // for dates
double wholeEpochSeconds();  // rounded down, as in stored dates
double wholeEpochMinutes();
double wholeEpochHours();
// How long ago was a stored date? Endless for one that lies ahead: the clock was wrong when it was stored.
double secondsSince(double date);
double minutesSince(double date);
double hoursSince(double date);
int localHour();

// The handle of a delayed call. Dropping it does not stop the timer.
class Timer {
 public:
  void stop();
  bool running() const;

 private:
  friend Timer startTimer(struct TimerSpec spec);
  std::shared_ptr<struct TimerSpec> spec_;
};
Timer after(Alive::Token owner, float s, std::function<void()> fn);
Timer every(Alive::Token owner, float s, std::function<void()> fn);

// The end of a countdown. It stays right when the device sleeps or its clock is changed.
struct Deadline {
  double at = 0;  // by seconds()
  static Deadline in(double s);
  static Deadline epoch(double time, double longest = 1e9);  // one further ahead than `longest` counts as over
  double left() const;
};
Timer after(Alive::Token owner, Deadline deadline, std::function<void()> fn);  // time in the background counts, too

// The pause before the next try: 1, 2, 4, 8, 16, then always 30 s, each up to 20 % off.
class Backoff {
 public:
  double next();
  void reset() { tries_ = 0; }

 private:
  int tries_ = 0;
};

}  // namespace engine
