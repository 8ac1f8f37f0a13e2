#include "Monkey.h"
#include "Sounds.h"
#include "store/Customer.h"
#include "store/ads/Api.h"
#include "store/ads/PopupVideoForGold.h"
#include "store/campaigns/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/seasonal/Api.h"
#include "store/seasonal/PopupRamadanBundle.h"

namespace {

void beginFeast(double days) {
  delegate()->specialBundleActive = true;
  delegate()->specialBundleEndTime = std::floor(engine::epochSeconds()) + days * Customer::day;
}

TEST(FeastBundle, ComesEverMoreRarelyUntilTheFeastIsOver) {
  Customer t;
  EXPECT_FALSE(PopupSpecialBundle::checkShowPopup());
  beginFeast(12.5);
  std::vector<int> days;
  for (int day = 0; day < 20; ++day, t.turnCalendar(t.day)) {
    if (PopupSpecialBundle::checkShowPopup()) days.push_back(day);
    EXPECT_FALSE(PopupSpecialBundle::checkShowPopup());
    PopupSpecialBundle::closeActivePopup();
  }
  EXPECT_EQ(days, (std::vector{0, 1, 3, 6, 10, 11}));
}

TEST(FeastBundle, IsBoughtOnceAndEndsTheAdvertisements) {
  Customer t;
  beginFeast(3);
  ASSERT_TRUE(PopupSpecialBundle::checkShowPopup());
  t.cancelPurchases();
  t.tap("Purchase");
  ASSERT_TRUE(t.comes([&] { return timesPlayed(t, "wrong.wav") > 0; }));
  platform::answerAsTestStore();
  for (int slow : {command::catalogue, command::ownedItems}) t.server.mute(slow);
  t.tap("character.png");
  ASSERT_TRUE(t.comes([] { return !PopupSpecialBundle::getActivePopup(); }));
  EXPECT_FALSE(PopupSpecialBundle::setPriceDataForUser());
  EXPECT_FALSE(t.findText("Congratulations"));
  t.server.mute(command::catalogue, false);
  ASSERT_TRUE(t.sees("You have purchased the Sacrifice Feast Offer!"));
  EXPECT_EQ(t.shownMoney(), t.money());
  EXPECT_FALSE(PopupSpecialBundle::setPriceDataForUser());
  EXPECT_TRUE(AdManager::getInstance()->isPurchasedRemoveAds());
}

TEST(FeastBundle, GoesWhenItsReceiptIsConfirmedLate) {
  Customer t;
  beginFeast(3);
  ASSERT_TRUE(PopupSpecialBundle::checkShowPopup());
  t.server.mute(command::reportPurchase);
  t.tap("Purchase");
  t.dismiss("Your purchase is saved");
  ASSERT_TRUE(PopupSpecialBundle::getActivePopup());
  t.server.mute(command::reportPurchase, false);
  IAPManager::getInstance()->checkSendDataAvailable();
  EXPECT_TRUE(t.comes([] { return !PopupSpecialBundle::getActivePopup(); }));
}

TEST(SeasonalOffers, WaitUntilItIsKnownWhatThePlayerOwns) {
  Customer t;
  beginFeast(3);
  PurchaseManager::getInstance()->forget();
  EXPECT_FALSE(PopupSpecialBundle::setPriceDataForUser());
  EXPECT_FALSE(PopupRamadanBundle::checkShowPopup());
  EXPECT_FALSE(PopupSummerOffer::initialize());
  QXAssetManager::getInstance()->fetchStoreData();
  EXPECT_TRUE(t.comes([] { return PopupSpecialBundle::setPriceDataForUser() && PopupSummerOffer::initialize(); }));
}

TEST(ThemedBundle, SharesTheFeastsCalendarAndIsBoughtOnce) {
  Customer t;
  beginFeast(9);
  ASSERT_TRUE(PopupRamadanBundle::checkShowPopup());
  EXPECT_FALSE(PopupSpecialBundle::checkShowPopup());
  t.tap("gold.png");
  ASSERT_TRUE(t.sees("You have purchased the Cup 2018 offer!"));
  t.turnCalendar(5 * t.day);
  EXPECT_FALSE(PopupRamadanBundle::checkShowPopup());
}

TEST(SurpriseBag, ZoomsOneThingAtATimeAndSellsABag) {
  Customer t;
  ASSERT_TRUE(PopupSummerOffer::initialize());
  openPopup<PopupSummerOffer>();
  t.step(200);
  Node *head = t.find("head97"), *outfit = t.find("kombin229");
  const float rest = outfit->scale().x;
  t.tap(outfit);
  t.step(10);
  EXPECT_EQ(outfit->scale().x, 2);
  t.tap(t.find("krampon71"));
  t.step(10);
  EXPECT_EQ(outfit->scale().x, rest);
  EXPECT_LT(head->pos().x, 0);
  EXPECT_FALSE(t.find("owned"));

  t.tap("Open Bag");
  ASSERT_TRUE(t.comes([] { return !PopupSummerOffer::getActivePopup(); }));
  EXPECT_TRUE(PopupSummerOffer::isProductOwned(8));
  for (int i = 0; i < PopupSummerOffer::products; ++i)
    PurchaseManager::getInstance()->purchaseItem(PopupSummerOffer::getProductTypeForIndex(i), PopupSummerOffer::getProductIDForIndex(i));
  EXPECT_FALSE(PopupSummerOffer::initialize());
}

TEST(RarerOffers, StandTheMonkey) {
  Customer t;
  const Fn openers[] = {[] { openPopup<PopupSpecialBundle>(); }, [] { openCampaign(true, "", CampaignMode::sponsor); },
                        [] { openPopup<PopupVideoForGold>(); }, [] { openPromotion(); }, [] { openPopup<PopupSummerOffer>(); }};
  letMonkeyLoose(t, {.server = &t.server, .open = [&, turn = size_t(0)]() mutable {
                       openers[turn++ % std::size(openers)]();
                       t.step(200);
                     }});
}

}  // namespace
