#include "BundleSchedule.h"

#include <algorithm>
#include <vector>

#include "core/Stored.h"
#include "engine/Random.h"

namespace {

constexpr double secondsADay = 86400;
constexpr int longestPauseInDays = 4;

struct LevelRule {
  SpendingLevel level;
  std::vector<const char*> products;
};

const LevelRule levelRules[] = {
    {SpendingLevel::large,
     {"diamond_packet_4", "diamond_packet_5", "diamond_packet_5_promotion", "diamond_packet_5_promotion2", "diamond_packet_6",
      "diamond_packet_6_promotion", "bundle_packet_4", "bundle_packet_5"}},
    {SpendingLevel::medium,
     {"diamond_packet_2", "diamond_packet_3", "diamond_packet_3_promotion", "diamond_packet_4_promotion", "diamond_packet_4_promotion2",
      "bundle_packet_3"}},
    {SpendingLevel::small, {"diamond_packet_1", "diamond_packet_2_promotion", "bundle_packet_1", "bundle_packet_2"}},
};

struct BundleKeys {
  Stored<int> level{Of::Account, "userRichnessLevel"};
  Stored<double> created{Of::Account, "bundleOfferX_CREATED"};
  Stored<double> seen{Of::Account, "bundleOfferX_SEEN"};
  Stored<int> rejectedCount{Of::Account, "rejectedOfferCount"};
  Stored<int> orderNumber{Of::Account, "bundleOffer_ORDER_NUMBER"};
  Stored<bool> completedAll{Of::Account, "completedAllOffers"};
};

}  // namespace

SpendingLevel spendingLevelOf(const std::map<std::string, int>& purchaseCounts) {
  auto bought = [&](const char* product) { return purchaseCounts.contains(product) && purchaseCounts.at(product) > 0; };
  for (const LevelRule& rule : levelRules)
    if (std::ranges::any_of(rule.products, bought)) return rule.level;
  return SpendingLevel::none;
}

BundleSchedule BundleSchedule::stored() {
  const BundleKeys keys;
  return {SpendingLevel(keys.level.get()), keys.created, keys.seen, keys.rejectedCount, keys.orderNumber, keys.completedAll};
}

void BundleSchedule::store() const {
  StoreTogether together;
  BundleKeys keys;
  keys.level = int(level);
  keys.created = created;
  keys.seen = seen;
  keys.rejectedCount = rejectedCount;
  keys.orderNumber = orderNumber;
  keys.completedAll = completedAll;
}

// A clock that was set back must neither start a seen offer anew nor hold the next one off for good.
BundleSchedule::Step BundleSchedule::next(double now, int matchesBeforeStarterPack) const {
  if (completedAll) return Step::wait;
  const double furthestAhead = seen != 0 ? offerLength : longestPauseInDays * secondsADay;
  if (now >= created + offerLength || created - now > furthestAhead) return seen != 0 ? Step::reject : Step::replace;
  if (level == SpendingLevel::unknown) return Step::replace;
  if (seen >= created) return Step::showCorner;
  const bool starterPackEarned = level == SpendingLevel::newcomer && matchesBeforeStarterPack < 1;
  return now > created || starterPackEarned ? Step::show : Step::wait;
}

double BundleSchedule::secondsLeft(double now) const { return offerLength - std::max(0., now - created); }

double BundleSchedule::determineTimeForScheduledOffer(double now) {
  if (level == SpendingLevel::newcomer) return now + 3 * secondsADay;
  if (rejectedCount < 1 || rejectedCount > longestPauseInDays) rejectedCount = 2 + engine::roll(2);
  return now + rejectedCount * secondsADay;
}

void BundleSchedule::countRejection() {
  if (rejectedCount <= 1) rejectedCount = 1 + engine::roll(2);
  ++rejectedCount;
  ++orderNumber;
  if (level == SpendingLevel::newcomer) level = SpendingLevel::unknown;  // the starter pack comes once, whatever the server answers
}

void BundleSchedule::cancel() { created = seen = 0; }

void BundleSchedule::forgetLevel() {
  cancel();
  level = SpendingLevel::unknown;
}

void BundleSchedule::startOver() { *this = {.rejectedCount = 1 + engine::roll(2), .completedAll = completedAll}; }
