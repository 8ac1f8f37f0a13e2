#include "BagClock.h"

#include <algorithm>

#include "core/Json.h"

bool BagClock::take(const Json& result) {
  const int wait = std::clamp(result.number("bagOpenTime"), 0, 1'000'000'000);  // rounded up, it still fits an int
  const int goal = std::max(0, result.number("bagCompletionGoalLimit"));
  if (wait == 0 && goal == 0) return false;
  dataLoaded = true;
  readyAt = engine::Deadline::in(wait);
  bagCompletionGoalLimit = goal;
  bagCompletion = std::clamp(result.number("bagCompletion"), 0, goal);
  return true;
}

void BagClock::countBall() {
  countChanged = false;
  if (missingBalls() > 0) ++bagCompletion;
}
