#include <gtest/gtest.h>

#include <set>

#include "engine/Random.h"
#include "store/offers/BundleSchedule.h"
#include "store/offers/CornerOffer.h"
#include "store/offers/SaleSchedule.h"

namespace {

constexpr double minute = 60, day = 86400, today = 1'800'000'000;
using SaleStep = SaleSchedule::Step;
using BundleStep = BundleSchedule::Step;

TEST(SaleSchedule, ANewPlayersSixOffersComeEverMoreSlowlyAndThenHeIsLikeAnyOther) {
  const std::pair<int, int> delays[] = {{25, 35}, {1320, 1560}, {1320, 1560}, {2760, 3000}, {2760, 3000}, {2760, 3000}};
  for (uint32_t seed = 0; seed < 100; ++seed) {
    engine::seedRandom(seed);
    const bool pays = seed % 2;
    SaleSchedule sale{.userType = UserType::fresh, .spendingKnown = true, .packet = 2};
    if (pays) { EXPECT_FALSE(sale.notePayment()); }
    for (const auto& [least, most] : delays) {
      EXPECT_EQ(sale.userType, UserType::fresh);
      const int delay = sale.draw(today, 0);
      EXPECT_TRUE(delay >= least && delay <= most) << delay;
      EXPECT_TRUE(sale.type == SaleType::timed && sale.packet == 2);
    }
    EXPECT_EQ(sale.userType, pays ? UserType::paying : UserType::unpaid);
    EXPECT_GE(sale.draw(today, 0), pays ? 180 : 5760);
    EXPECT_TRUE(!pays || sale.packet == 5);
  }
}

TEST(SaleSchedule, ANewPlayerWhoBuysIsOfferedTheNextPacket) {
  SaleSchedule sale{.userType = UserType::fresh, .packet = 2};
  for (int next : {3, 5, 6, 7, 7}) {
    sale.noteOfferBought();
    EXPECT_EQ(sale.packet, next);
  }
}

TEST(SaleSchedule, OverAYearEachOfferComesWhenDueAndRunsItsLength) {
  struct Case {
    UserType type;
    int gold;
    double leastPause;
    std::set<int> packets;
  };
  const Case cases[] = {{UserType::unpaid, 50'000, 4 * day, {2, 3, 5, 6, 7}},
                        {UserType::unpaid, 50'001, 4 * day, {5, 6, 7}},
                        {UserType::paying, 0, 180 * minute, {5, 6, 7}}};
  for (const Case& player : cases) {
    engine::seedRandom(5);
    SaleSchedule sale{.userType = player.type, .spendingKnown = true, .count = 1};
    std::set<int> packets;
    double drawnAt = 0;
    for (double now = today; now < today + 365 * day; now += minute) {
      const SaleStep step = sale.next(now);
      if (step == SaleStep::show) {
        EXPECT_EQ(now, (sale.showMinute + 1) * minute);
        EXPECT_TRUE(now - drawnAt > player.leastPause && now - drawnAt <= 10 * day);
        packets.insert(sale.packet);
        if (sale.type == SaleType::timed) sale.begin(now);
      }
      if (step == SaleStep::end) {
        EXPECT_EQ(now, sale.start + sale.length + minute);
        sale.active = false;
      }
      if (step == SaleStep::draw || (step == SaleStep::show && !sale.active)) sale.draw(drawnAt = now, player.gold);
    }
    EXPECT_EQ(packets, player.packets);
  }
}

TEST(SaleSchedule, AClockSetBackNeitherStretchesASaleNorHoldsTheNextOff) {
  SaleSchedule sale{.spendingKnown = true, .length = 3 * 3600};
  sale.begin(today);
  EXPECT_EQ(sale.next(today - 5), SaleStep::showCorner);
  EXPECT_EQ(sale.secondsLeft(today - 3600), 3 * 3600);
  EXPECT_EQ(sale.next(today - day), SaleStep::end);
  sale.active = false;
  sale.draw(today, 0);
  EXPECT_EQ(sale.next(today - day), SaleStep::wait);
  EXPECT_EQ(sale.next(today - 30 * day), SaleStep::draw);
}

TEST(BundleSchedule, KnowsWhatIsNext) {
  using enum SpendingLevel;
  struct Case {
    const char* what;
    BundleSchedule state;
    double now;
    BundleStep step;
    int matchesToPlay = 1;
  };
  const Case cases[] = {
      {"fresh install", {}, today, BundleStep::replace},
      {"has just paid", {unknown, today + day}, today, BundleStep::replace},
      {"not yet", {none, today}, today, BundleStep::wait, 0},
      {"due", {none, today}, today + 1, BundleStep::show},
      {"seen this second", {newcomer, today, today}, today, BundleStep::showCorner, 0},
      {"last second", {none, today, today}, today + 2 * day - 1, BundleStep::showCorner},
      {"over", {none, today, today}, today + 2 * day, BundleStep::reject},
      {"missed", {none, today}, today + 2 * day, BundleStep::replace},
      {"before the first match", {newcomer, today + 3 * day}, today, BundleStep::wait},
      {"after the first match", {newcomer, today + 3 * day}, today, BundleStep::show, 0},
      {"has bought the largest", {.level = large, .created = today, .completedAll = true}, today + 1, BundleStep::wait},
      {"clock back an hour", {newcomer, today, today}, today - 3600, BundleStep::showCorner, 0},
      {"clock back a week, seen", {none, today, today}, today - 7 * day, BundleStep::reject},
      {"clock back a week, waiting", {none, today}, today - 7 * day, BundleStep::replace},
  };
  for (const Case& c : cases) EXPECT_EQ(c.state.next(c.now, c.matchesToPlay), c.step) << c.what;
}

TEST(BundleSchedule, ThePauseGrowsWithEachRejectionToFourDaysAndFallsBack) {
  BundleSchedule bundles{.level = SpendingLevel::none};
  double before = 4;
  for (int offer = 1; offer <= 30; ++offer) {
    bundles.countRejection();
    const double days = (bundles.determineTimeForScheduledOffer(today) - today) / day;
    EXPECT_TRUE(before < 4 ? days == before + 1 : days == 2 || days == 3) << before << " then " << days;
    EXPECT_EQ(bundles.orderNumber, offer);
    before = days;
  }
}

TEST(BundleSchedule, TheDearestPurchaseDecidesTheLevel) {
  EXPECT_EQ(spendingLevelOf({{"diamond_packet_6", 0}, {"springbag", 3}}), SpendingLevel::none);
  EXPECT_EQ(spendingLevelOf({{"diamond_packet_2_promotion", 1}}), SpendingLevel::small);
  EXPECT_EQ(spendingLevelOf({{"diamond_packet_1", 9}, {"diamond_packet_2", 1}}), SpendingLevel::medium);
  EXPECT_EQ(spendingLevelOf({{"bundle_packet_3", 1}, {"bundle_packet_4", 1}}), SpendingLevel::large);
}

TEST(CornerClock, ShowsHoursOnlyWhileThereAreAny) {
  EXPECT_EQ(cornerClock(3725), "1:02:05");
  EXPECT_EQ(cornerClock(65), "01:05");
}

}  // namespace
