// What a lost answer leaves behind: the server has booked, and the player must neither miss it nor pay again.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Visit.h"
#include "core/Ask.h"
#include "core/Commands.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "ui/PopupLoading.h"

namespace {

struct Spending : Visit {
  static constexpr int purchase = 9990;
  Spending() {
    server.answer(purchase, [this](const Json&) {
      EXPECT_TRUE(server.player().pay({.gold = 100}));
      return answered ? R"({"status":"ok"})" : "";
    });
  }
  void spend(Alive::Token owner, AskRules rules = {.overlay = true, .spends = true}) {
    auto done = [this](const Reply& reply) {
      end = reply.ok ? "ok" : undecided(reply) ? "in doubt" : "refused";
      goldThen = UserSettings::getInstance()->getGold();
    };
    ask(std::move(owner), purchase, {}, done, std::move(rules));
  }
  void loseTheAnswer() {
    ASSERT_TRUE(hears(purchase, 1));
    server.drop();
  }
  bool ends() {
    return t.comes([&] { return !end.empty(); });
  }
  static bool busy() { return popups() > 0; }

  bool answered = false;
  std::string end;
  int goldThen = 0;
};

}  // namespace

TEST_F(Spending, ComesBackWithTheTruth) {
  bool fetched = false;
  server.delay(command::profile, 1);
  auto lookAgain = [&](Fn next) {
    engine::after(account, 2, [&, next] {
      fetched = busy();
      next();
    });
  };
  spend(account, {.overlay = true, .spends = true, .inDoubt = lookAgain});
  loseTheAnswer();
  ASSERT_TRUE(ends());
  EXPECT_EQ(end, "in doubt");
  EXPECT_EQ(goldThen, 4900);
  EXPECT_TRUE(fetched);
  EXPECT_FALSE(busy());
  pass(5);
  EXPECT_EQ(server.times(purchase), 1);
}

TEST_F(Spending, WaitsForNoTruthThatNeverComes) {
  server.mute(command::profile);
  spend(account, {.overlay = true, .spends = true, .inDoubt = [](Fn) {}});
  loseTheAnswer();
  ASSERT_TRUE(ends());
  EXPECT_EQ(end, "in doubt");
  EXPECT_FALSE(busy());

  end.clear();
  spend(account);
  ASSERT_TRUE(hears(purchase, 2));
  putAccountAside();
  t.step(2);
  EXPECT_FALSE(busy());
  pass(20);
  EXPECT_EQ(end, "");
}

// The page that asked may be gone when the answer comes. The money is gone, too.
TEST_F(Spending, IsBookedWhoeverHasLeft) {
  answered = true;
  server.delay(purchase, 2);
  Alive page;
  spend(page);
  page.end();
  EXPECT_TRUE(t.comes([&] { return UserSettings::getInstance()->getGold() == 4900; }));
  EXPECT_EQ(end, "");
}
