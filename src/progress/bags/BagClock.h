// When the bag begins to collect balls, and how many it holds.
#pragma once

#include "engine/Clock.h"

class Json;

struct BagClock {
  bool take(const Json& result);  // if the result says nothing about a bag, changes nothing and returns false
  void countBall();

  bool ready() const { return dataLoaded && readyAt.left() <= 0; }
  int missingBalls() const { return bagCompletionGoalLimit - bagCompletion; }
  bool filling() const { return ready() && missingBalls() > 0; }
  bool full() const { return ready() && bagCompletionGoalLimit > 0 && missingBalls() == 0; }

  bool dataLoaded = false;
  engine::Deadline readyAt;
  int bagCompletion = 0;
  int bagCompletionGoalLimit = 0;
  bool countChanged = false;  // a match was won whose ball has not been counted here
};
