#include "Monkey.h"
#include "core/Commands.h"
#include "game/items/Api.h"
#include "store/Shopper.h"
#include "store/money/Api.h"
#include "store/money/Commands.h"
#include "ui/ButtonImage.h"
#include "ui/Make.h"

namespace {

void buyIngots(Shopper& t) {
  t.tap("packet1");
  ASSERT_TRUE(t.sees("Do you want to buy"));
  t.tap("55");
}

TEST(Market, GoldFliesToTheCounterAndEndsAsTheServers) {
  Shopper t;
  t.setMoney({100, 55});
  ASSERT_FALSE(payable({101}));
  t.tap("Buy Gold");
  ASSERT_TRUE(t.sees("packet3"));
  const auto priceColour = [&](const char* packet) {
    Color last;  // of name, gold and price
    for (const Node* part : static_cast<ButtonImage*>(t.find(packet))->holder->children())
      if (dynamic_cast<const Label*>(part)) last = part->tint();
    return last;
  };
  EXPECT_EQ(priceColour("packet1"), ink::diamond);
  EXPECT_NE(priceColour("packet3"), ink::diamond) << "too dear";
  buyIngots(t);
  ASSERT_TRUE(t.comes([&] { return t.user().getGold() == 2600; }));
  EXPECT_FALSE(t.findText("2.600"));
  t.tap(t.find("close"));
  t.step(90);
  t.keepPicture("market-coins");
  ASSERT_TRUE(t.comes([&] { return std::ranges::count(t.played(), "audio/correct.wav"); }));
  EXPECT_TRUE(t.findText("2.600"));
  EXPECT_EQ(t.shownMoney(), t.money());

  t.tap("packet0");
  EXPECT_TRUE(t.sees("Not Enough Diamond"));
  EXPECT_EQ(t.server.times(command::buyGold), 1);
}

TEST(Market, SellsOnceThePricesAreKnown) {
  FakeServer server;
  server.mute(command::configuration);
  Play t(&server);
  t.closeAll();
  openMarket();
  EXPECT_TRUE(t.sees("Prices are not known yet."));
  EXPECT_FALSE(t.find("packet0"));
  t.keepPicture("market-without-prices");
  server.mute(command::configuration, false);
  EXPECT_TRUE(t.sees("2.500"));
  EXPECT_FALSE(t.findText("Prices are not known yet."));
}

TEST(Market, ForgetsThePricesOfOfflinePlay) {
  Play t;
  ASSERT_GT(IAPManager::getGoldPacketPrice(0), 0);
  FakeServer server;
  for (int prices : {command::configuration, command::catalogue}) server.mute(prices);
  t.logIn(server);
  t.closeAll();
  openMarket();
  EXPECT_TRUE(t.sees("Prices are not known yet."));
  EXPECT_EQ(purchasableStoreGameItems().front().price(), 0) << "a tap would buy it";
}

TEST(Market, SurvivesARefusalAndALostAnswer) {
  Shopper t;
  openMarket();
  t.server.refuse(command::buyGold, "Closed today");
  buyIngots(t);
  ASSERT_TRUE(t.sees("Closed today"));
  t.tap("Okay");
  EXPECT_EQ(t.shownMoney(), (standin::Money{5000, 200}));

  t.server.answer(command::buyGold, {});
  t.server.meddler = [&](int number, const auto& honest) {
    const standin::Answer answer = honest();
    if (number != command::buyGold) return answer;
    engine::post([&] { t.server.drop(); });
    return standin::Answer{};
  };
  buyIngots(t);
  ASSERT_TRUE(t.sees("Connection Error"));
  EXPECT_TRUE(t.sees("7.500"));
  EXPECT_EQ(t.money(), (standin::Money{7500, 145}));
}

TEST(Market, AnAnswerAfterThePageHasGoneStillCounts) {
  Shopper t;
  openMarket();
  t.server.delay(command::buyGold, 2);
  buyIngots(t);
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::buyGold) == 1; }));
  t.open("Menu");
  EXPECT_TRUE(t.comes([&] { return t.shownMoney() == standin::Money{7500, 145}; }));
}

TEST(Market, OutlivesTheMonkey) {
  Shopper t;
  letMonkeyLoose(t, {.server = &t.server, .open = openMarket});
}

TEST(NotEnough, OffersOnlyWhatCanBeHad) {
  Shopper t;
  int crossed = 0;
  delegate()->match.roomType = leagueId::fantastic;  // which he can't pay
  openNotEnoughCurrency(Currency::diamonds, "", true, [&] { ++crossed; });
  t.tap("Free Room");
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Menu && !delegate()->pageSwitching; }));
  EXPECT_TRUE(t.sees("Amateur"));
  t.settle();

  delegate()->offline = true;
  openNotEnoughCurrency(Currency::gold, "", true, [&] { ++crossed; });
  t.step(30);
  EXPECT_FALSE(t.findText("Free Room") || t.findText("Buy Gold"));
  EXPECT_EQ(crossed, 0);
  t.tap("close");
  EXPECT_EQ(crossed, 1);
}

}  // namespace
