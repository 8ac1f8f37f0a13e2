#include "DoubleClick.h"
#include "Monkey.h"
#include "Sight.h"
#include "Sounds.h"
#include "core/Busy.h"
#include "core/Signals.h"
#include "scenes/lobby/Api.h"
#include "store/Customer.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/offers/BundleTable.h"
#include "store/offers/Commands.h"
#include "store/offers/SaleSchedule.h"
#include "ui/popups/Dialogs.h"

namespace {

struct Offered : Customer {
  using Customer::Customer;

  void makeSaleDue(SaleType type, int packet = 5) {
    SaleSchedule sale = SaleSchedule::stored();
    sale.defined = true;
    sale.showMinute = std::floor(engine::epochSeconds() / 60) - 1;
    sale.packet = packet;
    sale.type = type;
    sale.length = type == SaleType::flash ? 180 : int(3 * hour);
    sale.store();
  }
  void makeBundleDue(SpendingLevel level, int order = 0) {
    BundleOfferManager::getInstance()->clearData();
    BundleSchedule{.level = level, .created = engine::epochSeconds() - 5, .orderNumber = order}.store();
  }
  void showBundle() {
    ASSERT_TRUE(BundleOfferManager::getInstance()->checkShowOffer());
    ASSERT_TRUE(sees("Later"));
    step(90);
  }
  std::string lastBought() { return server.latest(command::reportPurchase).text("product"); }
};

TEST(Sale, ShrinksToItsCornerIsBoughtFromThereAndGoes) {
  Offered t;
  t.makeSaleDue(SaleType::timed);
  ASSERT_TRUE(checkShowOffers());
  ASSERT_TRUE(t.sees("%50"));
  t.tap("Later");
  EXPECT_TRUE(t.sees("2:59:5"));

  t.open("Menu");
  t.settle();
  EXPECT_FALSE(checkShowOffers());
  t.turnCalendar(t.hour + 60);
  t.tap("sale corner");
  ASSERT_TRUE(t.sees("1 Hour"));
  t.tap("Purchase");
  ASSERT_TRUE(t.rests());
  EXPECT_EQ(t.lastBought(), "diamond_packet_4_promotion");
  EXPECT_TRUE(t.balanced());
  EXPECT_FALSE(checkShowOffers());
  EXPECT_FALSE(t.find("sale corner"));
  EXPECT_EQ(SaleSchedule::stored().userType, UserType::paying);
}

TEST(Sale, ItsCornerWaitsUntilTheServerSaysWhatThePacketHolds) {
  Offered t;
  t.makeSaleDue(SaleType::timed);
  ASSERT_TRUE(checkShowOffers());
  t.tap("Later");
  for (int packet = 0; packet < IAPManager::diamondPackets; ++packet) IAPManager::setDiamondPacketData(packet, 0);
  t.open("Menu");
  t.settle();
  EXPECT_FALSE(t.find("sale corner"));
}

TEST(Sale, KeepsItsPacketThroughAnotherPurchaseAndGoesWhenItsReceiptIsConfirmedLate) {
  Offered t;
  t.makeSaleDue(SaleType::timed, 3);
  ASSERT_TRUE(checkShowOffers());
  t.tap("Later");
  OfferManager::getInstance()->didSpendMoney();
  t.tap("sale corner");
  t.server.mute(command::reportPurchase);
  t.tap("Purchase");
  ASSERT_TRUE(t.sees("Your purchase is saved"));
  EXPECT_EQ(t.lastBought(), "diamond_packet_3_promotion");
  EXPECT_TRUE(SaleSchedule::stored().active);
  t.server.mute(command::reportPurchase, false);
  IAPManager::getInstance()->checkSendDataAvailable();
  EXPECT_TRUE(t.comes([] { return !SaleSchedule::stored().active && !OfferManager::getInstance()->cornerBadge; }));
}

TEST(Sale, AFlashSaleStandsStillWhileThePlayerPaysAndThenRunsOut) {
  Offered t;
  t.makeSaleDue(SaleType::flash, 7);
  t.neverAnswer("purchase");
  ASSERT_TRUE(checkShowOffers());
  ASSERT_TRUE(t.sees("180 Seconds For This Offer"));
  t.tap("packet");
  t.step(100, 1);
  EXPECT_TRUE(t.findText("180 Seconds"));
  platform::activity().raise("purchaseConcluded", "diamond_packet_6_promotion2", 0, "", "");
  t.step(175, 1);
  EXPECT_TRUE(timesPlayed(t, "wrong.wav") > 0 && t.findText("Seconds For"));
  t.step(10, 1);
  EXPECT_TRUE(t.popups() == 0);
  EXPECT_FALSE(t.find("sale corner"));
  EXPECT_FALSE(checkShowOffers());
}

TEST(Offers, StayAwayWithoutPricesAndABundleWaitsForASale) {
  Offered t;
  t.makeSaleDue(SaleType::timed);
  t.makeBundleDue(SpendingLevel::none);
  t.neverAnswer("getProductPriceNumber");
  EXPECT_FALSE(checkShowOffers() || checkShowOffers());
  EXPECT_FALSE(t.find("bundle corner"));

  platform::answerAsTestStore();
  t.makeBundleDue(SpendingLevel::none);
  EXPECT_TRUE(checkShowOffers());
  t.tap("Later");
  EXPECT_TRUE(t.rests());
  t.turnCalendar(802);
  t.showBundle();
}

TEST(Offers, WaitForAPageThatFadesInSlowly) {
  Offered t;
  t.makeSaleDue(SaleType::timed);
  delegate()->page("Menu", true);
  t.step(5, .7f);
  EXPECT_TRUE(t.sees("%50"));
}

TEST(Offers, KeepOutOfTheCornersOfAWindowThatTheyFindOpen) {
  Offered t;
  t.open("Menu");
  t.settle();
  t.makeSaleDue(SaleType::timed);
  ASSERT_TRUE(checkShowOffers());
  MenuScene::openRooms();  // just before the sale comes up
  t.tap("Later");
  t.step(30);
  EXPECT_FALSE(t.find("sale corner"));
  t.tap("close");
  EXPECT_TRUE(t.sees("sale corner"));
}

TEST(Offers, TheirCornerTakesAPressForItselfButNoneUnderTheLoadingOverlay) {
  Offered t;
  t.open("Menu");
  t.settle();
  t.makeSaleDue(SaleType::timed);
  ASSERT_TRUE(checkShowOffers());
  t.tap("Later");
  ASSERT_TRUE(t.sees("sale corner"));
  {
    Busy busy;
    auto* question = confirm({.title = "Match Request"}, {});
    question->popup->rank(Popup::Rank::awaited);
    t.awaitPopup();
    t.tap(t.find("sale corner"));
    t.step(30);
    EXPECT_EQ(t.popups(), 2u);
    question->close();
  }
  t.step(30);
  const auto newsAt = [&] { return t.find("newsStrip")->children().back()->pos().x; };
  t.press(t.find("sale corner"));
  const float before = newsAt();
  t.step(10);
  EXPECT_NE(newsAt(), before);
  t.release();
  EXPECT_TRUE(t.sees("Purchase"));
}

TEST(Bundle, TheStarterPackComesAfterTheFirstMatchWarnsOnceAndIsBoughtOnce) {
  Offered t;
  endAccount();
  QXAssetManager::getInstance()->fetchStoreData();
  ASSERT_TRUE(t.comes([] { return PurchaseManager::getInstance()->listHasCome(); }));
  OfferManager::getInstance()->isNewUser();
  BundleOfferManager::getInstance()->isNewUser();
  Stored<int> matchesToPlay("countToShowFirstBundle", 0, Key::Scrambled);
  matchesToPlay = 1;
  EXPECT_FALSE(checkShowOffers() || checkShowOffers());
  matchesToPlay = 0;
  t.showBundle();
  EXPECT_TRUE(t.findText("Starter Pack") && t.findText("110"));
  t.tap("Later");
  t.tap("Yes");
  t.tap("bundle corner");
  t.tap("Later");
  EXPECT_TRUE(t.popups() == 0);

  const standin::Money before = t.money();
  t.tap("bundle corner");
  t.tap("tile head");
  ASSERT_TRUE(t.rests());
  EXPECT_EQ(t.money(), (standin::Money{before.gold + 200'000, before.diamonds + 300}));
  EXPECT_TRUE(t.comes([] { return PurchaseManager::getInstance()->hasItem("head", 79); }));
  EXPECT_TRUE(t.comes([] { return BundleSchedule::stored().level == SpendingLevel::small; }));
  EXPECT_FALSE(checkShowOffers());
  EXPECT_FALSE(t.find("bundle corner"));
}

TEST(Bundle, ADoubleClickThatBuysItOpensNothingBehindIt) {
  Offered t;
  t.makeBundleDue(SpendingLevel::newcomer);
  t.showBundle();
  doubleClick(t, t.findText("Purchase")->toScreen({}), [&] { return t.popups() == 0; });
  t.step(20);
  EXPECT_EQ(t.popups(), 0u) << sight::path();
  EXPECT_TRUE(t.comes([] { return PurchaseManager::getInstance()->hasItem("head", 79); }));
}

TEST(Bundle, CanBeBoughtAfterARefusalASilenceAndACancelledPayment) {
  Offered t;
  t.makeBundleDue(SpendingLevel::large);
  t.showBundle();
  auto tryToBuy = [&] {
    t.tap("Purchase");
    t.step(2);
    EXPECT_TRUE(t.comes([&] { return !t.find("loading"); }, 60));
  };
  t.server.refuse(command::announceBundle);
  tryToBuy();
  t.server.answer(command::announceBundle, {});
  t.server.mute(command::announceBundle);
  tryToBuy();
  t.tap("Okay");
  t.server.mute(command::announceBundle, false);
  EXPECT_EQ(t.timesAsked("purchase"), 0);
  t.cancelPurchases();
  tryToBuy();
  platform::answerAsTestStore();
  tryToBuy();

  ASSERT_TRUE(t.rests());
  EXPECT_TRUE(t.shop().owns(t.server.player(), "kombin", 206));
  EXPECT_TRUE(t.comes([] { return SpecialProductManager::getInstance()->getX2TimeLeft(Booster::doubleGold) > 0; }));
  EXPECT_TRUE(BundleSchedule::stored().completedAll);
  endAccount();
  EXPECT_FALSE(BundleSchedule::stored().completedAll);
}

TEST(Bundle, GoesAndIsHandedOutWhenItsReceiptIsConfirmedLate) {
  Offered t;
  t.makeBundleDue(SpendingLevel::newcomer);
  t.showBundle();
  t.server.mute(command::reportPurchase);
  t.tap("Purchase");
  ASSERT_TRUE(t.sees("Your purchase is saved"));
  t.settle();
  checkShowOffers();
  t.tap("bundle corner");
  t.server.mute(command::reportPurchase, false);
  IAPManager::getInstance()->checkSendDataAvailable();
  EXPECT_TRUE(t.comes([&] { return PurchaseManager::getInstance()->hasItem("head", 79); }));
  EXPECT_TRUE(t.rests());
  EXPECT_FALSE(t.find("bundle corner"));
}

TEST(Bundle, OverWeeksEachOfferHasContentsOfItsOwn) {
  Offered t;
  delegate()->page("Store");  // any other page would make checks of its own
  t.step(30);
  auto* bundles = BundleOfferManager::getInstance();
  for (const char* first : {"mask", "head", "stadiumNameTag", "x2_supporter", "combined_ticket", "mask", "mask"}) {
    int days = 0;
    for (; days < 5 && !bundles->checkShowOffer(); ++days) t.turnCalendar(t.day + 2);
    ASSERT_TRUE(days >= 2 && days <= 4) << days;
    ASSERT_TRUE(t.comes([&] { return t.find(std::string("tile ") + first); })) << first;
    EXPECT_EQ(Stored<int>("bundleItemValue0"), first == std::string("mask") ? 14 : first == std::string("head") ? 30 : 0);
    t.tap("Later");
    EXPECT_TRUE(t.find("bundle corner"));
    t.turnCalendar(2 * t.day);
    EXPECT_FALSE(bundles->checkShowOffer());
    EXPECT_FALSE(t.find("bundle corner"));
  }
}

TEST(Bundle, IsNotOfferedWhenThePlayerOwnsAllThatWouldFit) {
  Offered t;
  PurchaseManager::getInstance()->purchaseItem("kombin", 206);
  t.makeBundleDue(SpendingLevel::large);
  EXPECT_FALSE(BundleOfferManager::getInstance()->checkShowOffer());
  EXPECT_EQ(BundleSchedule::stored().seen, 0);
}

TEST(Bundle, WaitsUntilItIsKnownWhatThePlayerOwns) {
  Offered t;
  t.makeBundleDue(SpendingLevel::large);
  PurchaseManager::getInstance()->forget();
  EXPECT_FALSE(BundleOfferManager::getInstance()->checkShowOffer());
  QXAssetManager::getInstance()->fetchStoreData();
  EXPECT_TRUE(t.comes([] { return BundleOfferManager::getInstance()->checkShowOffer(); }));
}

TEST(Bundle, HoldsTheSameMaskUntilThePlayerOwnsIt) {
  engine::TestApp t{{.pictures = false}};
  Body marks, prices;
  for (int id = 110; id < 130; ++id) {
    marks.add(to_string(id), "Y");
    prices.add(to_string(id), "500000");
  }
  const Body catalogue{{"status", "ok"}, {"result", Body{{"available", Body{{"gozluk", marks}}}, {"gozluk", prices}}}};
  ASSERT_TRUE(QXAssetManager::getInstance()->parse150(catalogue.text()));
  auto mask = [] { return getBundleItem(SpendingLevel::none, 2)->items[1].value; };
  const int drawn = mask();
  for (int opened = 0; opened < 5; ++opened) EXPECT_EQ(mask(), drawn);
  PurchaseManager::getInstance()->purchaseItem("mask", drawn);
  EXPECT_NE(mask(), drawn);
}

TEST(Bundle, DoesNotSellWhatWasBoughtInTheStoreMeanwhile) {
  Offered t;
  t.makeBundleDue(SpendingLevel::large);
  t.showBundle();
  t.tap("Later");
  PurchaseManager::getInstance()->purchaseItem("kombin", 206);
  t.tap("bundle corner");
  EXPECT_TRUE(t.popups() == 0);
  EXPECT_FALSE(t.find("bundle corner"));
}

TEST(Bundle, ClosesWhenItsTimeIsOver) {
  Offered t;
  t.makeBundleDue(SpendingLevel::small);
  t.showBundle();
  t.sleep(2 * t.day);
  t.step(2);
  EXPECT_TRUE(t.popups() == 0 && timesPlayed(t, "wrong.wav") > 0);
  EXPECT_FALSE(t.find("bundle corner"));
}

TEST(Offers, StandTheMonkey) {
  Offered t;
  letMonkeyLoose(t, {.server = &t.server, .open = [&, turn = 0]() mutable {
                       if (++turn % 2)
                         t.makeBundleDue(SpendingLevel(1 + turn % 5), turn);
                       else
                         t.makeSaleDue(SaleType::timed);
                       checkShowOffers();
                       t.step(100);
                     }});
}

}  // namespace
