#include "LoginGuard.h"

#include "Stored.h"
#include "engine/Clock.h"

namespace {

// In seconds. A stored time further ahead than this counts as over, because the clock has been changed since.
constexpr double clashWindow = 120, loginRest = 900;
constexpr int mostClashes = 2;

Stored<double> windowEnd() { return Stored<double>("multiLoginEnableTime"); }
Stored<double> clashes() { return Stored<double>("multiLoginTryCount"); }
Stored<double> restUntil() { return Stored<double>("multiLoginBanTime"); }

bool isAhead(double time, double longest) { return engine::Deadline::epoch(time, longest).left() > 0; }

}  // namespace

void LoginGuard::countClash() {
  StoreTogether together;
  if (!isAhead(windowEnd(), clashWindow)) {
    windowEnd() = engine::wholeEpochSeconds() + clashWindow;
    clashes() = 1;
  } else if (clashes() <= mostClashes) {
    clashes() = clashes() + 1;
  }
}

bool LoginGuard::allows() {
  if (isAhead(restUntil(), loginRest)) return false;
  if (clashes() <= mostClashes || !isAhead(windowEnd(), clashWindow)) return true;
  StoreTogether together;
  restUntil() = engine::wholeEpochSeconds() + loginRest;
  windowEnd() = 0;
  return false;
}
