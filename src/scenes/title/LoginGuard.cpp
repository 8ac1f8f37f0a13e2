#include "LoginGuard.h"

#include "core/Stored.h"
#include "engine/Clock.h"

bool LoginGuard::allows() {
  // In seconds. What lies further ahead was written by a clock that was wrong.
  constexpr double rest = 900;
  constexpr double window = 120;
  constexpr int mostClashes = 2;
  Stored<double> restUntil("multiLoginBanTime");
  Stored<double> windowEnd("multiLoginEnableTime");
  const Stored<double> clashes("multiLoginTryCount");
  auto ahead = [](double time, double longest) { return engine::Deadline::epoch(time, longest).left() > 0; };
  if (ahead(restUntil, rest)) return false;
  if (clashes <= mostClashes || !ahead(windowEnd, window)) return true;
  StoreTogether together;
  restUntil = engine::wholeEpochSeconds() + rest;
  windowEnd = 0;
  return false;
}
