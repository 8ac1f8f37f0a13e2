#include "BotPowers.h"

#include <algorithm>
#include <cmath>

#include "engine/Random.h"
#include "game/items/PowerPick.h"

using engine::roll;

namespace {

constexpr size_t mostCounters = 3;

bool listed(const std::vector<match::Item>& list, match::Item power) { return std::ranges::find(list, power) != list.end(); }

}  // namespace

void BotPowers::chooseCounterItems() {
  using enum match::Item;
  countersOn = view_.mistake < .5001f;
  counterItems.clear();
  if (countersOn) counterItems = {GoalSmall, GoalLarge, roll(2) ? PlayerUp : Freeze};
}

bool BotPowers::canUseCounterItem(match::Item power) const {
  return !givenToOpponent(power, view_.features) && !listed(usedCounters, power) && listed(counterItems, power);
}

bool BotPowers::inItemUsablePosition() const {
  const BotView& v = view_;
  const bool atLowBallInOwnHalf = v.forward(v.botX) < 0 && std::abs(v.ballX - v.botX) < 70 && v.ballY < 40 && v.botY < -40;
  if (atLowBallInOwnHalf && roll(100) == 0) return true;
  const bool soonLost = v.has(RoomFeature::randomItem) || (!v.has(RoomFeature::refereeEndsAnyTime) && v.secondsLeft < 20);
  return soonLost && roll(30) == 0;
}

void BotPowers::step(float f, bool busyWithBall) {
  if (items_.stock.empty()) return;
  if (itemDelay > 0) {
    itemDelay -= f;
    if (itemDelay <= 0) useNow();
    return;
  }
  if (busyWithBall || view_.humanFrozen) return;
  if (!countersOn)
    playStock();
  else if (usedCounters.size() < mostCounters && !counter())
    spendSpareCounter();
}

bool BotPowers::counter() {
  using enum match::Item;
  const BotView& v = view_;
  auto answer = [this](match::Item power, bool atOnce = false) {
    if (!canUseCounterItem(power)) return false;
    takeCounter(power, atOnce);
    return true;
  };
  // If the ball lies on top of the human's goal, a larger goal swallows it.
  if (v.ballIsAbovePlayerGoal() && roll(180) == 0 && answer(GoalLarge, true)) return true;
  if (v.humanInvisible && answer(Freeze)) return true;
  // `counterItems` has only one of these two.
  if (v.botFrozen && v.forward(v.ballVX) > 0 && (answer(PlayerUp) || answer(Freeze))) return true;
  const bool helpless = v.botFrozen && v.ballIsGoingForGoal();
  if ((v.botGoalBig || helpless) && answer(GoalSmall, helpless)) return true;
  if (v.humanGoalSmall && answer(GoalLarge)) return true;
  return v.humanSizedUp && answer(PlayerUp);
}

// It keeps one counter for each power of the human, unless waiting no longer pays.
void BotPowers::spendSpareCounter() {
  const BotView& v = view_;
  const bool spare = v.humanItemCount + usedCounters.size() < mostCounters;
  const bool late = !v.has(RoomFeature::refereeEndsAnyTime) && v.secondsLeft < 15;
  if (!spare && !late && !v.mustAttack() && !v.has(RoomFeature::randomItem)) return;
  if (!v.itemsWindow || !inItemUsablePosition()) return;
  const auto usable = std::ranges::find_if(counterItems, [this](match::Item power) { return canUseCounterItem(power); });
  if (usable == counterItems.end())
    items_.stock.clear();
  else
    takeCounter(*usable, true);
}

void BotPowers::playStock() {
  const BotView& v = view_;
  if (v.ballIsGoingForGoal() || !v.itemsWindow) return;
  const match::Item first = items_.stock.front();
  if ((v.botFrozen && first == match::Item::Freeze) || (v.botGoalBig && first != match::Item::GoalSmall)) {
    items_.itemToUse = first;
    itemDelay = float(30 + roll(60));
  } else if (!v.botFrozen && inItemUsablePosition()) {
    items_.itemToUse = first;
    useNow();
  }
}

void BotPowers::takeCounter(match::Item power, bool atOnce) {
  items_.itemToUse = power;
  usedCounters.push_back(power);
  if (atOnce)
    useNow();
  else
    itemDelay = float(20 + roll(40));
}

void BotPowers::useNow() {
  items_.useItemNow = true;
  items_.stock.erase(items_.stock.begin());
}
