#include "BotPowers.h"

#include <algorithm>
#include <cmath>

#include "engine/Random.h"

using engine::roll;

namespace {

constexpr size_t mostCounters = 3;

// A power that the room's rule already gives, or makes pointless.
constexpr struct {
  const char* power;
  RoomFeature under;
} pointlessPowers[] = {
    {"powershot", RoomFeature::fireball},   {"plustime", RoomFeature::refereeEndsAnyTime},
    {"goalsmall", RoomFeature::smallGoals}, {"invisibility", RoomFeature::opponentInvisible},
    {"playerup", RoomFeature::bigPlayers},  {"playerup", RoomFeature::opponentBig},
};

bool listed(const std::vector<std::string>& list, const std::string& name) { return std::ranges::find(list, name) != list.end(); }

}  // namespace

void BotPowers::chooseCounterItems() {
  countersOn = view_.mistake < .5001f;
  counterItems.clear();
  if (countersOn) counterItems = {"goalsmall", "goallarge", roll(2) ? "playerup" : "freeze"};
}

bool BotPowers::canUseCounterItem(const std::string& name) const {
  for (const auto& [power, under] : pointlessPowers)
    if (name == power && view_.has(under)) return false;
  return !listed(usedCounters, name) && listed(counterItems, name);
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
  const BotView& v = view_;
  auto answer = [this](const char* name, bool atOnce = false) {
    if (!canUseCounterItem(name)) return false;
    takeCounter(name, atOnce);
    return true;
  };
  // A goal that grows swallows the ball on its roof.
  if (v.ballIsAbovePlayerGoal() && roll(180) == 0 && answer("goallarge", true)) return true;
  if (v.humanInvisible && answer("freeze")) return true;
  // It holds only one of these two.
  if (v.botFrozen && v.forward(v.ballVX) > 0 && (answer("playerup") || answer("freeze"))) return true;
  const bool helpless = v.botFrozen && v.ballIsGoingForGoal();
  if ((v.botGoalBig || helpless) && answer("goalsmall", helpless)) return true;
  if (v.humanGoalSmall && answer("goallarge")) return true;
  return v.humanSizedUp && answer("playerup");
}

// It keeps one counter for each power of the human, unless waiting no longer pays.
void BotPowers::spendSpareCounter() {
  const BotView& v = view_;
  const bool spare = v.humanItemCount + usedCounters.size() < mostCounters;
  const bool late = !v.has(RoomFeature::refereeEndsAnyTime) && v.secondsLeft < 15;
  if (!spare && !late && !v.mustAttack() && !v.has(RoomFeature::randomItem)) return;
  if (!v.itemsWindow || !inItemUsablePosition()) return;
  const auto usable = std::ranges::find_if(counterItems, [this](const std::string& name) { return canUseCounterItem(name); });
  if (usable == counterItems.end())
    items_.stock.clear();
  else
    takeCounter(*usable, true);
}

void BotPowers::playStock() {
  const BotView& v = view_;
  if (v.ballIsGoingForGoal() || !v.itemsWindow) return;
  const std::string& first = items_.stock.front();
  if ((v.botFrozen && first == "freeze") || (v.botGoalBig && first != "goalsmall")) {
    items_.itemToUse = first;
    itemDelay = float(30 + roll(60));
  } else if (!v.botFrozen && inItemUsablePosition()) {
    items_.itemToUse = first;
    useNow();
  }
}

void BotPowers::takeCounter(std::string name, bool atOnce) {
  items_.itemToUse = name;
  usedCounters.push_back(std::move(name));
  if (atOnce)
    useNow();
  else
    itemDelay = float(20 + roll(40));
}

void BotPowers::useNow() {
  items_.useItemNow = true;
  items_.stock.erase(items_.stock.begin());
}
