#include "EndRecord.h"

#include <algorithm>
#include <cstdlib>

#include "core/MatchSetup.h"
#include "core/Sums.h"

int StatRow::value() const { return saturatedSum(base, shown); }

void StatRow::count(int step) { shown = std::clamp(saturatedSum(shown, step), std::min(delta, 0), std::max(delta, 0)); }

void StatRow::addToDelta(int extra) { shown = delta = saturatedSum(delta, extra); }

// A drawn game within a series has no verdict, and no winner either.
bool EndRecord::potIsShared() const {
  return outcome == GameEndOutcome::Draw || (outcome == GameEndOutcome::Normal && winnerSide == gameWinner::nobody);
}

CountPlan CountPlan::inTenths(int delta) {
  if (delta == 0) return {0, 1};
  const int smallest = delta < 0 ? -1 : 1;
  const int step = delta / 10 != 0 ? delta / 10 : smallest;
  return {step, delta / step + 2};
}

CountPlan CountPlan::oneByOne(int delta) {
  constexpr int mostTicks = 50;
  if (delta > mostTicks || delta < -mostTicks) return inTenths(delta);
  return {delta < 0 ? -1 : 1, std::abs(delta)};
}

Pot Pot::of(const EndRecord& record, const MatchSetup& match) {
  int amount = std::max(match.prize, 0);
  // The booster has doubled the prize for its owner alone, and only a room's gold.
  if (record.outcome == GameEndOutcome::Lost && record.doubleGoldOn && !match.prizeInDiamonds && !match.multiplayerMatch) amount /= 2;
  int coins = 10;
  if (amount >= 50'000) coins = 20;
  if (amount >= 100'000) coins = 25;
  return {amount, std::max(amount / coins, 1)};
}
