#include "Rules.h"

#include "Contact.h"
#include "Measures.h"

namespace match {
namespace {

bool isPower(Item item) { return item != Item::None && size_t(item) <= itemNames.size(); }

}  // namespace

Item itemFromName(std::string_view name) {
  const auto found = std::ranges::find(itemNames, name);
  return found == itemNames.end() ? Item::None : Item(found - itemNames.begin() + 1);
}

const char* itemName(Item item) { return isPower(item) ? itemNames[size_t(item) - 1] : ""; }

int64_t stepUs(const Rules& rules) { return rules.precise ? preciseStepUs : normalStepUs; }

double gameBallSpeed(const Rules& rules, double v) { return rules.precise ? v / ballRate : v; }

double gamePlayerSpeed(const Rules& rules, double v) { return rules.precise ? v / stepsPerSecond : v; }

double ballGrowth(const Rules& rules) { return rules.ballSize == 1 ? 0 : (double(rules.ballSize) - 1) * usualBallRadius; }

double grownReach(const Rules& rules, double r2) { return grownReach(ballGrowth(rules), r2); }

bool powerAllowed(const Rules& rules, Item item) {
  if (!isPower(item)) return false;
  if (item == Item::PlusTime && !rules.timed) return false;
  return (rules.powers >> int(item)) & 1;
}

}  // namespace match
