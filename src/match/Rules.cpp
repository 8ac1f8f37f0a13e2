#include "Rules.h"

#include <cstring>

#include "Contact.h"
#include "Measures.h"

namespace match {
namespace {

constexpr const char* names[] = {"",      "freeze",     "goallarge", "goalsmall", "movereverse", "playerup", "invisibility",
                                 "clone", "ballfreeze", "plustime",  "powershot", "explodeBall"};

}  // namespace

Item itemFromName(const char* name) {
  for (size_t i = 1; i < std::size(names); ++i) {
    if (std::strcmp(name, names[i]) == 0) return Item(i);
  }
  return Item::None;
}

const char* itemName(Item item) { return size_t(item) < std::size(names) ? names[size_t(item)] : ""; }

int64_t stepUs(const Rules& rules) { return rules.precise ? preciseStepUs : normalStepUs; }

double gameBallSpeed(const Rules& rules, double v) { return rules.precise ? v / ballRate : v; }

double gamePlayerSpeed(const Rules& rules, double v) { return rules.precise ? v / stepsPerSecond : v; }

double ballGrowth(const Rules& rules) { return rules.ballSize == 1 ? 0 : (double(rules.ballSize) - 1) * usualBallRadius; }

double grownReach(const Rules& rules, double r2) { return grownReach(ballGrowth(rules), r2); }

bool powerAllowed(const Rules& rules, Item item) {
  if (item < Item::Freeze || item > Item::ExplodeBall) return false;
  if (item == Item::PlusTime && !rules.timed) return false;
  return (rules.powers >> int(item)) & 1;
}

}  // namespace match
