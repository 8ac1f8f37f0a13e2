// When a bundle is offered, and for which spending level. Times are seconds since the epoch.
#pragma once

#include <map>
#include <string>

enum class SpendingLevel { unknown, newcomer, none, small, medium, large };

SpendingLevel spendingLevelOf(const std::map<std::string, int>& purchaseCounts);

struct BundleSchedule {
  enum class Step {
    wait,
    show,
    showCorner,
    reject,   // it was seen and has run out
    replace,  // it has run out unseen, or there is none, or the level has to be asked anew
  };
  static constexpr double offerLength = 2 * 86400;

  static BundleSchedule stored();
  void store() const;

  Step next(double now, int matchesBeforeStarterPack) const;
  double secondsLeft(double now) const;
  double determineTimeForScheduledOffer(double now);
  void countRejection();

  // Three ways to end an offer.
  void cancel();       // keeps level and counts
  void forgetLevel();  // keeps the counts
  void startOver();    // keeps only that the largest bundle was bought

  SpendingLevel level = SpendingLevel::unknown;
  double created = 0;     // the start of the current or next offer
  double seen = 0;        // 0 = not yet
  int rejectedCount = 0;  // also the days to the next offer
  int orderNumber = 0;
  bool completedAll = false;  // the largest bundle was bought: no more offers
};
