// A shopper to whom offers are made, on dates that the test sets.
#pragma once

#include "Shopper.h"
#include "core/Stored.h"
#include "store/money/Commands.h"
#include "store/offers/Api.h"

struct Customer : Shopper {
  static constexpr double hour = 3600;
  static constexpr double day = 24 * hour;

  explicit Customer(Options options = {}) : Shopper(std::move(options)) {
    checkShowOffers();  // the first check only asks what he has spent
    EXPECT_TRUE(comes([] { return Stored<bool>("userDidSpendMoneyKnown") && Stored<int>("userRichnessLevel") != 0; }));
  }

  void turnCalendar(double seconds) { date(engine::epochSeconds() + seconds); }
  bool balanced() {
    return comes([this] { return shownMoney() == money(); });
  }
  static void cancelPurchases() { platform::answerAsDesktop(); }
  static void neverAnswer(const std::string& method) {
    platform::activity().answer(method, [](const platform::Call&) { return platform::Value{}; });
  }
};
