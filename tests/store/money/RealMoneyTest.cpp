#include <optional>

#include "Restarts.h"
#include "core/Stored.h"
#include "net/SocketTCP.h"
#include "store/Shopper.h"
#include "store/ads/Api.h"
#include "store/money/Api.h"
#include "store/money/Commands.h"
#include "store/money/Receipts.h"
#include "store/offers/Api.h"

namespace {

constexpr int startDiamonds = 200, inPacket = 120;
constexpr const char* packet = "diamond_packet_2";
constexpr const char* otherPacket = "diamond_packet_1";

struct Buyer : Shopper {
  using Shopper::Shopper;
  void buy(const std::string& product = packet) {
    state.reset();
    IAPManager::getInstance()->purchase(product, [this](std::string, int outcome, auto&&...) { state = outcome; });
  }
  bool ends() {
    return comes([this] { return state.has_value(); }, 60);
  }
  bool allReported() {
    IAPManager::getInstance()->checkSendDataAvailable();
    return comes([this] { return receipts::all().empty() && shownMoney() == money(); }, 60);
  }
  void report(const std::string& signedData) {
    platform::activity().raise("purchaseConcluded", packet, 1, platform::testStoreSignature, signedData);
  }
  void enterAs(const std::string& name) {
    open("Register");
    user().setLoggedIn(true, name, server.player(name).password);
    logIn(server, name);
    ASSERT_TRUE(rests());
  }
  std::optional<int> state;
};

TEST(RealMoney, APurchaseEndsWithTheServersBalance) {
  Buyer t;
  int diamondsThen = 0;
  buyProduct(engine::page()->alive, packet, [&] { diamondsThen = t.user().getDiamond(); });
  ASSERT_TRUE(t.comes([&] { return diamondsThen > 0; }));
  EXPECT_EQ(diamondsThen, startDiamonds + inPacket);
  EXPECT_TRUE(t.rests());
  EXPECT_EQ(t.timesAsked("finishTransactions"), 1);
  EXPECT_TRUE(receipts::all().empty());
}

TEST(RealMoney, ARefusalOfTheMomentCostsNothing) {
  Buyer t;
  t.server.refuse(command::reportPurchase, "Log in first.");
  for (int tap = 0; tap < 3; ++tap) {
    t.buy();
    ASSERT_TRUE(t.ends());
    EXPECT_EQ(t.state, IAPManager::Failed);
    t.dismiss("Log in first.");
  }
  t.server.answer(command::reportPurchase, {});
  t.buy();
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
  EXPECT_EQ(t.timesAsked("purchase"), 1);
  EXPECT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
  EXPECT_TRUE(receipts::all().empty());
}

TEST(RealMoney, AfterARefusalForGoodTheNextTapPaysAnewAndNobodyElseHearsOfIt) {
  Buyer t;
  t.server.refuse(command::reportPurchase, "Log in first.");
  t.buy("remove_ads2");
  ASSERT_TRUE(t.ends());
  t.dismiss("Log in first.");
  t.open("Menu");
  t.open("Modes");
  ASSERT_TRUE(t.comes([] { return receipts::all().empty(); }));
  t.step(30);
  EXPECT_FALSE(t.findText("Restore Failed"));

  t.server.answer(command::reportPurchase, {});
  t.buy("remove_ads2");
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
  EXPECT_EQ(t.timesAsked("purchase"), 2);
}

TEST(RealMoney, ASlowPaymentHoldsUpNoOtherPage) {
  Buyer t;
  platform::activity().answer("purchase", [](auto&) { return platform::Value{}; });
  buyProduct(engine::page()->alive, packet, [] {});
  t.open("Menu");
  t.settle();
  t.server.mute(command::catalogue);
  t.report("7 diamond_packet_2");
  ASSERT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
  t.step(2);
  EXPECT_FALSE(t.find("loading"));
}

TEST(RealMoney, ThePlainDesktopSellsNothing) {
  Buyer t;
  platform::answerAsDesktop();
  t.buy();
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Failed);
  EXPECT_TRUE(t.rests());
}

struct UnansweredReceipt : testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Fault, UnansweredReceipt, testing::Values("busy", "garbled", "silent", "bookedButSilent", "bookedButCutOff"),
                         [](auto& info) { return info.param; });

TEST_P(UnansweredReceipt, IsKeptBesideTheNextAndPaidOnce) {
  Buyer t;
  t.server.meddler = [&](int number, const auto& honest) -> standin::Answer {
    if (number != command::reportPurchase) return honest();
    if (GetParam() == "busy") return standin::refusal("Server is busy");
    if (GetParam() == "garbled") return standin::plain({{"what", 1}});
    if (GetParam().starts_with("booked")) honest();
    if (GetParam() == "bookedButCutOff") engine::post([&] { t.server.drop(); });
    return {};
  };
  for (const char* product : {packet, packet, otherPacket}) {
    t.buy(product);
    ASSERT_TRUE(t.ends());
    EXPECT_EQ(t.state, IAPManager::Failed);
    ASSERT_TRUE(t.sees("Your purchase is saved"));
    t.tap("Okay");
    EXPECT_TRUE(t.rests());
  }
  EXPECT_EQ(receipts::all().size(), 2u);
  EXPECT_EQ(t.timesAsked("finishTransactions"), 0);

  t.server.meddler = {};
  t.buy();
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
  EXPECT_TRUE(t.allReported());
  EXPECT_EQ(t.timesAsked("purchase"), 2) << "who tries again gets what he has paid for";
  EXPECT_EQ(t.user().getDiamond(), startDiamonds + inPacket + IAPManager::getDiamondPacketAmmount(0));
}

TEST(RealMoney, AnOldReceiptNeitherEndsANewPurchaseNorPaysAnotherPlayer) {
  Buyer t;
  const Payer ada = receipts::presentPayer();
  const Payer others[] = {{ada.server, "999"}, {"elsewhere:1433", ada.user}};
  for (const Payer& other : others) receipts::keep({other, packet, 1, platform::testStoreSignature, other.server + " diamond_packet_2"});
  receipts::keep({ada, packet, 1, platform::testStoreSignature, "8 diamond_packet_2"});
  platform::activity().answer("purchase", [](auto&) { return platform::Value{}; });
  t.buy("diamond_packet_1");
  t.report(ada.server + " diamond_packet_2");
  IAPManager::getInstance()->checkSendDataAvailable();

  ASSERT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
  t.step(30);
  EXPECT_FALSE(t.state);
  EXPECT_EQ(t.server.times(command::reportPurchase), 1);
  ASSERT_EQ(receipts::all().size(), 2u);
  for (int i : {0, 1}) EXPECT_EQ(receipts::all()[i].payer, others[i]);
}

TEST(RealMoney, WhatIsReportedOnTheTitlePageIsCollectedAfterTheLogin) {
  Buyer t;
  t.open("Menu");                        // where the player comes back to
  delegate()->mainSocket->killSocket();  // the next line is open, but nobody has logged in
  delegate()->leaveFor("Splash");
  ASSERT_TRUE(t.sees("Tap to play"));
  t.report("7 diamond_packet_2");
  t.pass(2);
  t.tap(engine::frame() * .8f);
  EXPECT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
  EXPECT_TRUE(receipts::all().empty());
}

TEST(RealMoney, AnUnfinishedPurchaseWaitsForItsPlayerWhileAnotherIsLoggedIn) {
  Buyer t;
  t.server.addPlayer("bob", "Secret8");
  t.server.refuse(command::reportPurchase, "Server is busy");
  t.buy();
  ASSERT_TRUE(t.ends());
  t.server.answer(command::reportPurchase, {});
  auto unfinished = Stored<std::string>("testStore/unfinished");
  unfinished = unfinished.get() + "5 diamond_packet_1\n";  // nobody knows whose
  t.enterAs("bob");
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::reportPurchase) == 2; }));
  EXPECT_EQ(t.server.latest(command::reportPurchase).text("product"), "diamond_packet_1");
  t.enterAs("ada");
  EXPECT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
}

TEST(RealMoney, ASlowPaymentIsForWhoeverOrderedIt) {
  Buyer t;
  t.server.addPlayer("bob", "Secret8");
  platform::activity().answer("purchase", [](auto&) { return platform::Value{}; });
  t.buy();
  platform::answerAsDesktop();  // sells nothing more
  for (const char* player : {"ada", "bob"}) {
    t.enterAs(player);
    t.buy();
    ASSERT_TRUE(t.ends());
  }
  t.report("7 diamond_packet_2");
  t.report("8 diamond_packet_2");  // nobody has ordered a second, so bob gets it
  ASSERT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
  t.enterAs("ada");
  EXPECT_TRUE(t.allReported());
  for (const char* player : {"ada", "bob"}) EXPECT_EQ(t.server.player(player).money().diamonds, startDiamonds + inPacket) << player;
}

TEST(RealMoney, TheEndOfOnePurchaseIsNotThatOfAnother) {
  Buyer t;
  platform::activity().answer("purchase", [](auto&) { return platform::Value{}; });
  receipts::keep({{"elsewhere:1433", "9"}, packet, 1, platform::testStoreSignature, "6 diamond_packet_2"});
  t.buy();
  t.report("6 diamond_packet_2");
  platform::activity().raise("purchaseConcluded", otherPacket, 0, "", "");
  platform::activity().raise("purchaseConcluded", "", -1, "", "");
  t.dismiss("No products were restored.");
  EXPECT_FALSE(t.state);
  t.report("7 diamond_packet_2");
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
}

TEST(RealMoney, AReceiptOnItsWayIsNotReportedAgainByTheHomePage) {
  Buyer t;
  t.server.delay(command::reportPurchase, 4);
  t.buy();
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::reportPurchase) == 1; }));
  t.open("Menu");
  t.open("Modes");
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
  EXPECT_TRUE(t.allReported());
  EXPECT_EQ(t.server.times(command::reportPurchase), 1);
}

TEST(RealMoney, ThePlatformForgetsNothingThatIsStillToBeAnswered) {
  Buyer t;
  t.server.refuse(command::reportPurchase, "Server is busy");
  t.buy();
  ASSERT_TRUE(t.ends());
  t.server.answer(command::reportPurchase, {});
  t.buy("diamond_packet_1");
  ASSERT_TRUE(t.ends());
  EXPECT_EQ(t.state, IAPManager::Bought);
  EXPECT_EQ(t.timesAsked("finishTransactions"), 0);
  EXPECT_TRUE(t.allReported());
  EXPECT_EQ(t.timesAsked("finishTransactions"), 1);
}

TEST(RealMoney, WhetherAPacketEndsTheAdvertisementsIsAskedUntilItIsKnown) {
  Buyer t;
  delegate()->showBundleOffer = false;  // its schedule asks, too
  t.server.answer(command::spending, [](const Json&) { return R"({"status":"ok","result":{"removeAds":true}})"; });
  t.server.mute(command::spending);
  t.buy();
  ASSERT_TRUE(t.ends());
  t.open("Menu");
  t.server.mute(command::spending, false);
  t.open("Modes");
  EXPECT_TRUE(t.comes([] { return AdManager::getInstance()->isPurchasedRemoveAds(); }));
}

TEST(RealMoney, ARestoreEndsWithAnAlertAndNoOverlay) {
  Buyer t;
  IAPManager::getInstance()->restorePurchases();
  ASSERT_TRUE(t.sees("No products were restored."));
  t.tap("Okay");
  EXPECT_TRUE(t.rests());

  t.buy("remove_ads2");
  ASSERT_TRUE(t.ends() && t.rests());
  IAPManager::getInstance()->restorePurchases();
  ASSERT_TRUE(t.sees("Restore Successful"));
  EXPECT_EQ(t.popups(), 1u);
}

struct KilledWhilePaying : testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Once, KilledWhilePaying, testing::Values("paid", "reported", "booked", "answered"),
                         [](auto& info) { return info.param; });

TEST_P(KilledWhilePaying, TheNextStartCollectsOnce) {
  Restarts game;
  ASSERT_TRUE(game.run([&] {
    Buyer t(game.device(), game.address);
    auto come = [&](const char* moment) {
      if (moment == GetParam()) game.kill(&t.server);
    };
    if (GetParam() == "paid")
      platform::activity().answer("purchase", [&](auto&) {
        Stored<std::string>("testStore/unfinished") = "7 diamond_packet_2\n";
        come("paid");
        return platform::Value{};
      });
    t.server.meddler = [&](int number, const auto& honest) {
      if (number != command::reportPurchase) return honest();
      come("reported");
      const standin::Answer answer = honest();
      come("booked");
      return answer;
    };
    platform::activity().answer("finishTransactions", [&](auto&) {
      come("answered");
      return platform::Value{};
    });
    t.buy();
    t.ends();
  }));
  game.run([&] {
    Buyer t(game.device(), game.address, game.savedWorld());
    EXPECT_TRUE(t.allReported());
    EXPECT_EQ(t.user().getDiamond(), startDiamonds + inPacket);
  });
}

TEST(KilledAfterPaying, WhatWasBoughtIsKnownBeforeThePlatformForgetsIt) {
  Restarts game;
  ASSERT_TRUE(game.run([&] {
    Buyer t(game.device(), game.address);
    checkShowOffers();  // asks what he has spent, so that no later start does
    ASSERT_TRUE(t.comes([] { return Stored<bool>("userDidSpendMoneyKnown") && Stored<int>("userRichnessLevel") != 0; }));
    platform::activity().answer("finishTransactions", [&](auto&) {
      Stored<std::string>("testStore/unfinished").erase();
      game.kill();
      return platform::Value{};
    });
    t.buy("remove_ads2");
    t.ends();
  }));
  game.run([&] {
    Buyer t(game.device(), game.address);
    EXPECT_TRUE(AdManager::getInstance()->isPurchasedRemoveAds());
    EXPECT_TRUE(OfferManager::getInstance()->hasSpent());
  });
}

TEST(KilledAfterPaying, AReceiptThatWasRefusedIsReportedOnceMoreAndThenDropped) {
  Restarts game;
  ASSERT_TRUE(game.run([&] {
    Buyer t(game.device(), game.address);
    platform::activity().raise("purchaseConcluded", packet, 1, "forged", "6 diamond_packet_2");
    t.report("7 diamond_packet_2");
    EXPECT_TRUE(t.comes([&] { return t.user().getDiamond() == startDiamonds + inPacket; }));
    EXPECT_EQ(t.timesAsked("finishTransactions"), 0);
    game.kill(&t.server);
  }));
  game.run([&] {
    Buyer t(game.device(), game.address, game.savedWorld());
    EXPECT_TRUE(t.comes([] { return receipts::all().empty(); }));
    EXPECT_EQ(t.timesAsked("finishTransactions"), 1);
    t.open("Menu");
    t.pass(1);
    EXPECT_EQ(t.server.times(command::reportPurchase), 1);
    EXPECT_EQ(t.user().getDiamond(), startDiamonds + inPacket);
  });
}

TEST(Packets, HaveTheirProductIds) {
  const std::tuple<int, int, const char*> cases[] = {{0, 2, "diamond_packet_1"},
                                                     {1, 1, "diamond_packet_2_promotion"},
                                                     {1, 2, ""},
                                                     {4, 2, "diamond_packet_5_promotion2"},
                                                     {6, 0, ""},
                                                     {-1, 0, ""}};
  for (const auto& [index, variant, id] : cases) EXPECT_EQ(IAPManager::getDiamondPacketId(index, variant), id);
  EXPECT_EQ(IAPManager::getDiamondPacketNo("diamond_packet_5_promotion2"), 4);
  EXPECT_EQ(IAPManager::getDiamondPacketNo("remove_ads2"), 0);
}

}  // namespace
