#include "LoginGuard.h"

#include <cmath>

#include "core/Stored.h"
#include "engine/Clock.h"

bool LoginGuard::allows() {
  constexpr double rest = 900, window = 120;  // seconds; what lies further ahead was written by a clock that was wrong
  Stored<double> restUntil("multiLoginBanTime"), windowEnd("multiLoginEnableTime");
  const Stored<double> clashes("multiLoginTryCount");
  auto ahead = [](double time, double longest) { return engine::Deadline::epoch(time, longest).left() > 0; };
  if (ahead(restUntil, rest)) return false;
  if (clashes <= 2 || !ahead(windowEnd, window)) return true;
  StoreTogether together;
  restUntil = std::floor(engine::epochSeconds()) + rest;
  windowEnd = 0;
  return false;
}
