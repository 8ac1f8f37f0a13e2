#include "EndRecord.h"

#include <algorithm>
#include <cstdlib>

#include "core/MatchSetup.h"
#include "core/Sums.h"

// A drawn game within a series has no verdict, and no winner either.
bool EndRecord::potIsShared() const {
  return outcome == GameEndOutcome::Draw || (outcome == GameEndOutcome::Normal && winnerSide == gameWinner::nobody);
}

CountPlan CountPlan::inTenths(int delta) {
  if (delta == 0) return {.ticks = 1};
  const int smallest = delta < 0 ? -1 : 1;
  const int step = delta / 10 != 0 ? delta / 10 : smallest;
  return {delta, step, delta / step + 2};
}

CountPlan CountPlan::oneByOne(int delta) {
  constexpr int mostTicks = 50;
  if (delta > mostTicks || delta < -mostTicks) return inTenths(delta);
  return {delta, delta < 0 ? -1 : 1, std::abs(delta)};
}

int CountPlan::next(int counted) const { return std::clamp(saturatedSum(counted, step), std::min(delta, 0), std::max(delta, 0)); }

Pot Pot::of(const EndRecord& record, const MatchSetup& match) {
  int amount = std::max(match.prize, 0);
  // The booster has doubled the prize for its owner alone, and only a room's gold.
  if (record.outcome == GameEndOutcome::Lost && record.doubleGoldOn && !match.prizeInDiamonds && !match.multiplayerMatch) amount /= 2;
  int coins = 10;
  if (amount >= 50'000) coins = 20;
  if (amount >= 100'000) coins = 25;
  return {amount, std::max(amount / coins, 1)};
}
