#include "ConnectionWatch.h"

#include <algorithm>
#include <utility>

void ConnectionWatch::step(float dt, bool nearTheEnd) {
  constexpr int thinSecond = 10, worstScore = 5;
  if (std::exchange(skipProblemCheck, false)) return;
  if (packetsThisSecond == 0 && problemScore > 1 && !nearTheEnd) connectionProblem = true;

  problemClock += dt;
  if (problemClock >= 1) {
    problemScore = std::max(0, problemScore + (packetsThisSecond <= thinSecond ? 1 : -1));
    packetsThisSecond = 0;
    problemClock = 0;
  }
  if (problemScore == 0) connectionProblem = false;
  if (problemScore > worstScore && !nearTheEnd) connectionProblem = true;
}

void ConnectionWatch::recovered() {
  problemScore = 0;
  connectionProblem = false;
}
