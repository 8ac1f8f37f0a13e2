#include "EndRecord.h"

#include <algorithm>
#include <cstdlib>

#include "core/MatchSetup.h"
#include "core/Sums.h"

// Also true after a drawn game within a series, whose outcome is `Normal` and whose winner is nobody.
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
  // Takes the player's booster out of the prize, because the opponent wins without it. It doubles only gold, and no bets.
  if (record.outcome == GameEndOutcome::Lost && record.doubleGoldOn && !match.prizeInDiamonds && !match.multiplayerMatch) amount /= 2;
  int coins = 10;
  if (amount >= 50'000) coins = 20;
  if (amount >= 100'000) coins = 25;
  return {amount, std::max(amount / coins, 1)};
}
