// Payments, faults and logins in any order: what is paid for arrives once, and for the player who has paid.
#include <random>

#include "core/GameManager.h"
#include "store/Shopper.h"
#include "store/money/Api.h"
#include "store/money/Commands.h"
#include "store/money/Receipts.h"

namespace {

struct Payment {
  std::string player, product, receipt;
  bool slow = false, finished = false;
};

// Two players on one phone. Its store may be slow, and doesn't sell a product again before the last purchase of it is finished.
struct Customers : Shopper {
  explicit Customers(unsigned seed) : Shopper({.pictures = false}), chance(seed) {
    server.addPlayer("bob", "Secret8");
    auto does = [](const char* method, auto act) {
      platform::activity().answer(method, [act](const platform::Call& call) {
        act(call);
        return platform::Value{};
      });
    };
    does("purchase", [this](const platform::Call& call) { pay(std::get<std::string>(call.args.at(0))); });
    does("checkUnfinishedTransactions", [this](auto&) {
      for (const Payment& payment : payments)
        if (!payment.slow && !payment.finished) report(payment);
    });
    does("finishTransactions", [this](auto&) {
      for (Payment& payment : payments) payment.finished = !payment.slow;
    });
  }

  int roll(int n) { return int(chance() % unsigned(n)); }

  static void report(const Payment& payment) {
    platform::activity().raise("purchaseConcluded", payment.product, 1, platform::testStoreSignature, payment.receipt);
  }
  void pay(const std::string& product) {
    const bool unfinished =
        std::ranges::any_of(payments, [&](const Payment& before) { return before.product == product && !before.finished; });
    if (unfinished || roll(5) == 0) return platform::activity().raise("purchaseConcluded", product, 0, "", "");
    payments.push_back({player, product, std::to_string(payments.size()) + " " + product, roll(2) == 0});
    story += " (pays)";
    if (!payments.back().slow) report(payments.back());
  }
  void payAtLast() {
    for (Payment& payment : payments)
      if (std::exchange(payment.slow, false)) report(payment);
  }

  void enterAs(const std::string& name) {
    server.meddler = {};
    closeAll();
    GameManager::loggedOut();
    ASSERT_TRUE(arrivesOn(pages::Splash));
    player = name;
    logIn(server, name);
    settle();
  }
  void makeTrouble() {
    server.meddler = [this, trouble = roll(5)](int number, const auto& honest) {
      if (number != command::reportPurchase) return honest();
      if (trouble == 0) return standin::refusal("Server is busy");
      if (trouble == 4) return standin::refusal("Log in first.");
      if (trouble > 1) honest();
      if (trouble > 2) engine::post([this] { server.drop(); });
      return standin::Answer{};
    };
  }

  void doSomething() {
    const Fn buy = [this] { IAPManager::getInstance()->purchase(IAPManager::getDiamondPacketId(roll(2), 0), {}); };
    const std::pair<const char*, Fn> deeds[] = {{"buy", buy},
                                                {"buy", buy},
                                                {"trouble", [this] { makeTrouble(); }},
                                                {"ada", [this] { enterAs("ada"); }},
                                                {"bob", [this] { enterAs("bob"); }},
                                                {"paid at last", [this] { payAtLast(); }}};
    const auto& [name, act] = deeds[roll(int(std::size(deeds)))];
    story += std::string(", ") + name;
    act();
    pass(1);
  }

  std::mt19937 chance;
  std::string player = "ada", story;
  std::vector<Payment> payments;
};

struct PaymentsInAnyOrder : testing::TestWithParam<unsigned> {};
INSTANTIATE_TEST_SUITE_P(, PaymentsInAnyOrder, testing::Values(1u, 4u));

TEST_P(PaymentsInAnyOrder, ArriveOnceAndAtWhoeverHasPaid) {
  Customers t(GetParam());
  for (int i = 0; i < 40; ++i) t.doSomething();
  t.payAtLast();
  for (const char* player : {"ada", "bob"}) {
    t.enterAs(player);
    EXPECT_TRUE(t.comes([] { return std::ranges::count(receipts::all(), receipts::presentPayer(), &Receipt::payer) == 0; })) << t.story;
    int diamonds = 200;
    for (const auto& payment : t.payments)
      if (payment.player == player) diamonds += IAPManager::getDiamondPacketAmmount(IAPManager::getDiamondPacketNo(payment.product));
    EXPECT_EQ(t.server.player(player).money().diamonds, diamonds) << player << t.story;
  }
}

}  // namespace
