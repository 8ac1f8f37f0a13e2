#include <set>

#include "Monkey.h"
#include "core/Commands.h"
#include "engine/Keys.h"
#include "game/items/Api.h"
#include "game/stadium/Api.h"
#include "store/Shopper.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/page/ItemRow.h"

namespace {

bool isOpen(Shopper& t, const char* tab) { return t.find(tab)->children()[0]->children()[0]->opacity() == 255; }

TEST(StorePage, OnEveryTabAnItemIsBoughtAndWorn) {
  Shopper t;
  t.setMoney({100'000, 0});
  t.enterStore();
  const std::pair<const char*, const char*> tabs[] = {{"Head", "headid"},   {"Uniform", "yakaid"},   {"Shoes", "kramponid"},
                                                      {"Hat", "sapkaid"},   {"Glasses", "gozlukid"}, {"Tail", "kuyrukid"},
                                                      {"Mask", "gozlukid"}, {"Combine", "kombinid"}};
  for (const auto& [tab, part] : tabs) {
    SCOPED_TRACE(tab);
    t.openTab(tab);
    EXPECT_FALSE(t.find("Use") || t.find("Purchase"));
    t.slideTo("Purchase");
    t.confirmPurchase();
    ASSERT_TRUE(t.rests());
    EXPECT_EQ(t.server.player().outfit[part], t.server.latest(command::buyItem).number("objectid"));
    EXPECT_TRUE(t.findText(intFormat(t.money().gold)));
    EXPECT_FALSE(t.find("Use") || t.find("Purchase"));
  }
  EXPECT_EQ(t.server.times(command::buyItem), 8);

  t.openTab("Special Power");
  t.tap("Purchase");
  ASSERT_TRUE(t.rests());
  EXPECT_EQ(purchasableStoreGameItems()[0].count, t.server.player().powers["plustime"]);
  EXPECT_EQ(t.user().getKombin(), 201);

  t.openTab("Combine");
  t.slide(-1);
  t.tap("Use");
  EXPECT_TRUE(t.comes([&] { return t.server.player().outfit["kombinid"] == -1; }));
  EXPECT_EQ(t.user().getGozluk(), 102);
}

TEST(StorePage, SellsNoPackWhosePriceIsUnknown) {
  Shopper t;
  t.enterStore();
  for (FGameItemInfo& pack : purchasableStoreGameItems()) pack.goldPrice = pack.diamondPrice = 0;
  t.openTab("Special Power");
  t.step(30);
  EXPECT_FALSE(t.find("Purchase"));
}

TEST(StorePage, VideosUnlockAnItemAndThenHaveToWait) {
  Shopper t;
  t.enterStore();
  t.slideTo("Watch");
  for (const char* progress : {"1/3", "2/3"}) {
    t.tap("Watch");
    ASSERT_TRUE(t.sees(progress) && t.rests());
  }
  t.tap("Watch");
  ASSERT_TRUE(t.comes([&] { return t.user().getHead() == 7; }) && t.rests());

  t.openTab("Shoes");
  t.slideTo("Watch");
  t.tap("Watch");
  ASSERT_TRUE(t.sees("1/2") && t.rests());
  t.tap("Watch");
  EXPECT_TRUE(t.sees("You can watch another video in"));
  EXPECT_EQ(t.money(), (standin::Money{5000, 200}));
}

TEST(StorePage, SellsBoostersAndJerseysInAColour) {
  Shopper t;
  t.enterStore({{"Nav", "X2"}, {"item", "2"}});
  t.confirmPurchase();
  ASSERT_TRUE(t.rests());
  EXPECT_GT(t.server.world.secondsLeft(t.server.player(), "x2_point"), 0);

  t.openTab("Stadium");
  t.slide(4);
  t.tap("Purchase");
  t.step(30);
  t.key(engine::keycode::back, true);
  t.key(engine::keycode::back, false);
  ASSERT_TRUE(t.rests());
  t.tap("Purchase");
  t.tap("color4");
  t.tap("select");
  t.tap("Yes");
  ASSERT_TRUE(t.rests());
  EXPECT_EQ(t.server.player().jerseyColor, 4);
  EXPECT_EQ(t.shownMoney(), (standin::Money{5000, 155}));
}

// A tick confirms the purchase, because the card of the whole stadium shows no time left.
TEST(StorePage, TicksOffTheWholeStadium) {
  Shopper t;
  t.enterStore();
  t.openTab("Stadium");
  t.slide(5);
  t.tap("Purchase");
  t.tap("select");
  t.tap("Yes");
  EXPECT_TRUE(t.comes([&] { return t.find("tick") && t.find("tick")->opacity() > 200; }));
  EXPECT_GT(t.server.world.secondsLeft(t.server.player(), "stadiumFlag"), 0);
}

TEST(StorePage, ADiscountedItemOpensOnItsOwnTab) {
  Shopper t;
  t.enterStore({{"Nav", "Discount"}});
  t.slide(4);
  t.confirmPurchase();
  ASSERT_TRUE(t.rests());
  EXPECT_EQ(t.user().getSapka(), 6);
  EXPECT_EQ(t.user().getGold(), 5000 - 850);
  EXPECT_TRUE(isOpen(t, "tab Hat"));
  EXPECT_EQ(StoreDiscountManager::getInstance()->getItemDiscount("sapka", 6), 0);
}

TEST(StorePage, WhatIsSeenUnderTheQuestionIsBought) {
  Shopper t;
  t.enterStore();
  t.openTab("Hat");
  t.slide(8);
  const auto* row = static_cast<ItemRow*>(t.find("row"));
  for (int coasting = 0; coasting < 20; ++coasting) {
    SCOPED_TRACE(coasting);
    const float way = coasting % 2 ? .05_w : -.05_w;
    t.press(Vec2{.6_w, .45_h});
    for (int i = 1; i <= 5; ++i) {
      t.drag(Vec2{.6_w + float(i) * way, .45_h});
      t.step();
    }
    t.release();
    t.step(coasting);
    t.press(t.find("Purchase"));
    t.step();
    t.release();
    const Node* chosen = row->focusedTile();
    t.step(60);
    ASSERT_FALSE(t.popups() == 0);
    EXPECT_EQ(row->focusedTile(), chosen);
    EXPECT_EQ(row->focusedTile()->pos().x, 0);
    t.settle();
  }
}

TEST(StorePage, TwoQuickTapsBuyOnePackAndTheOneThatIsShown) {
  Shopper t;
  t.enterStore();
  t.openTab("Special Power");
  const std::string shown = purchasableStoreGameItems()[0].key;
  const std::string dearer = R"({"available":{"head":{"5":"Y"}},"itemGoldOrDiamond":{"%s":{"gold":99999}}})";
  ASSERT_TRUE(QXAssetManager::getInstance()->parse150(R"({"status":"ok","result":)" + sformat(dearer.c_str(), shown) + "}"));
  ASSERT_NE(purchasableStoreGameItems()[0].key, shown);

  t.tap(t.find("Purchase"));
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::buyPowerUp) == 1 && !t.find("loading"); }));
  EXPECT_EQ(t.server.latest(command::buyPowerUp).text("item"), shown);
  t.tap(t.find("Purchase"));
  t.step(90);
  EXPECT_EQ(t.server.times(command::buyPowerUp), 1);
  t.tap(t.find("Purchase"));
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::buyPowerUp) == 2; }));
}

TEST(StorePage, CallsAPackInTurkishWhatItIs) {
  Shopper t({.language = "tr"});
  t.enterStore();
  t.openTab("Special Power");
  EXPECT_TRUE(t.sees("10’lu Paket"));
}

TEST(StorePage, WhoBuysOnBuysTheSameAgain) {
  Shopper t;
  t.enterStore();
  const std::tuple<const char*, int, const char*> rows[] = {{"Special Power", command::buyPowerUp, "item"},
                                                            {"x2", command::specialProduct, "productID"}};
  for (const auto& [tab, number, member] : rows) {
    SCOPED_TRACE(tab);
    t.openTab(tab);
    t.slide(2);
    std::set<std::string> bought;
    for (int round = 0; round < 2; ++round) {
      const int asked = t.server.times(number);
      number == command::buyPowerUp ? t.tap("Purchase") : t.confirmPurchase();
      ASSERT_TRUE(t.hears(number, asked + 1) && t.rests());
      t.pass(1);
      bought.insert(t.server.latest(number).text(member));
    }
    EXPECT_EQ(bought.size(), 1u);
  }
}

TEST(StorePage, AHeadIsPutOnWithItsFaceInSight) {
  Shopper t;
  t.setMoney({100'000, 0});
  t.enterStore();
  for (const char* tab : {"Mask", "Head", "Head", "Mask"}) {
    t.openTab(tab);
    t.slideTo("Purchase");
    t.confirmPurchase();
    ASSERT_TRUE(t.rests());
    ASSERT_EQ(t.user().getGozluk() > 0, tab == std::string("Mask"));
  }
  t.open("Modes");
  t.enterStore();
  EXPECT_TRUE(isOpen(t, "tab Mask"));
  t.openTab("Glasses");
  t.dismiss("Masks and glasses can not be weared at the same time.");
  t.openTab("Head");
  t.slide(-9);
  t.slideTo("Use");
  t.tap("Use");
  EXPECT_EQ(t.user().getGozluk(), 0);
}

TEST(StorePage, ArrowsLeadToWhatIsNew) {
  Shopper t;
  QXAssetManager::getInstance()->markNew("head", 20);
  t.enterStore();
  EXPECT_FALSE(t.find("new left"));
  t.tap("new right");
  t.step(60);
  EXPECT_FALSE(QXAssetManager::getInstance()->newItemsAvailable());
  EXPECT_FALSE(t.find("new right") || t.find("new left"));
}

TEST(StorePage, DiscountsAreNoNewsToWhoHasBeenThere) {
  Shopper t;
  auto& discounts = *StoreDiscountManager::getInstance();
  for (int id : {20, 21}) {
    discounts.discountedItems = {{"head", id, 10}};
    discounts.saveDiscountedItems();
  }
  t.open("Modes");
  ASSERT_TRUE(t.find("newItems")) << "on the store's sign";
  t.enterStore();
  t.open("Modes");
  EXPECT_FALSE(t.find("newItems"));
}

TEST(StorePage, WorksOffline) {
  Play t;
  t.open("Store");
  ASSERT_TRUE(t.comes([] { return Play::popups() == 0; }));
  t.wheel(1, engine::frame() / 2);
  t.step(60);
  const int before = UserSettings::getInstance()->getHead();
  t.tap(t.find("Use"));
  const int chosen = UserSettings::getInstance()->getHead();
  EXPECT_NE(chosen, before);

  t.playOffline();
  EXPECT_EQ(UserSettings::getInstance()->getHead(), chosen);
}

TEST(StorePage, ALateListFillsTheOpenShelf) {
  Shopper t;
  const std::pair<const char*, int> lists[] = {
      {"Head", command::catalogue}, {"Special Power", command::catalogue}, {"x2", command::specialProduct}};
  for (const auto& [tab, list] : lists) {
    SCOPED_TRACE(tab);
    t.server.refuse(list);
    QXAssetManager::getInstance()->forget();  // as after a login that went on without it
    QXAssetManager::getInstance()->fetchStoreData();
    t.enterStore();
    t.openTab(tab);
    ASSERT_TRUE(t.rests());
    const auto* row = static_cast<ItemRow*>(t.find("row"));
    EXPECT_FALSE(row->focusedTile());
    t.server.answer(list, {});
    EXPECT_TRUE(t.comes([&] { return row->focusedTile(); }));
    t.open("Modes");
  }
}

TEST(StorePage, AsksOnlyOnceForAListThatIsEmpty) {
  Shopper t;
  t.server.answer(command::specialProduct, [](const Json&) { return R"({"status":"ok","result":{"products":[]}})"; });
  t.enterStore({{"Nav", "X2"}});
  t.pass(12);
  EXPECT_EQ(t.server.times(command::specialProduct), 1);
}

TEST(StorePage, OpensThoughTheOwnedItemsAreRefused) {
  Shopper t;
  PurchaseManager::getInstance()->forget();
  t.server.refuse(command::ownedItems);
  t.open("Store");
  const auto* row = static_cast<ItemRow*>(t.find("row"));
  EXPECT_TRUE(t.comes([&] { return row->focusedTile(); }));
}

struct LateOwnedItems : testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(, LateOwnedItems, testing::Bool(), [](auto& info) { return info.param ? "silent" : "refused"; });

TEST_P(LateOwnedItems, CostNobodyWhatHeWears) {
  Shopper t;
  t.enterStore();
  t.openTab("Hat");
  t.slideTo("Purchase");
  t.confirmPurchase();
  ASSERT_TRUE(t.rests());
  const int hat = t.user().getSapka();
  t.open("Modes");

  PurchaseManager::getInstance()->forget();  // as after a login that went on without it
  GetParam() ? t.server.mute(command::ownedItems) : t.server.refuse(command::ownedItems, "Server is busy");
  t.open("Store");
  t.pass(3);
  GetParam() ? t.server.mute(command::ownedItems, false) : t.server.answer(command::ownedItems, {});
  ASSERT_TRUE(t.rests());
  t.slide(-1);
  t.tap("Use");
  EXPECT_EQ(t.user().getSapka(), hat);
}

TEST(StorePage, ASilentServerEndsInConnectionLostButTwoRefreshesDoNot) {
  Shopper t;
  t.server.refuse(command::specialProduct);
  t.enterStore();
  t.server.answer(command::specialProduct, {});
  t.openTab("x2");
  EXPECT_TRUE(t.sees("2x Gold"));
  t.step(20 * 6, 1 / 6.f);
  EXPECT_TRUE(t.popups() == 0);

  t.open("Modes");
  t.server.mute(command::powerUps);
  t.open("Store");
  EXPECT_TRUE(t.sees("Connection Lost"));
}

// Every way of paying, with every way in which its answer can fail.
struct Sale {
  const char* tab;
  int command;
};
constexpr Sale sales[] = {{"Hat", command::buyItem}, {"Special Power", command::buyPowerUp}, {"Stadium", command::specialProduct}};

struct StoreFault : testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Fault, StoreFault, testing::Values("poor", "busy", "garbled", "silent", "bookedButSilent", "bookedButCutOff"),
                         [](auto& info) { return info.param; });

TEST_P(StoreFault, NothingIsPaidTwiceLostOrFalselyShown) {
  Shopper t;
  const bool booked = GetParam().starts_with("booked");
  t.enterStore();
  for (const Sale& sale : sales) {
    SCOPED_TRACE(sale.tab);
    t.setMoney(GetParam() == "poor" ? standin::Money{} : standin::Money{5000, 200});
    t.openTab(sale.tab);
    auto buy = [&] {
      t.slideTo("Purchase");
      sale.command == command::buyPowerUp ? t.tap("Purchase") : t.confirmPurchase();
    };
    t.server.meddler = [&](int number, const auto& honest) -> standin::Answer {
      if (number != sale.command || GetParam() == "poor") return honest();
      if (GetParam() == "busy") return standin::refusal("Server is busy");
      if (GetParam() == "garbled") return standin::plain({{"what", 1}});
      if (booked) honest();
      if (GetParam() == "bookedButCutOff") engine::post([&] { t.server.drop(); });
      return {};
    };
    const int asked = t.server.times(sale.command);
    const standin::Money before = t.money();
    buy();
    const char* lacking = sale.command == command::specialProduct ? "Not Enough Diamond" : "Not Enough Gold";
    ASSERT_TRUE(t.sees(GetParam() == "poor" ? lacking : "Failed"));
    ASSERT_TRUE(t.comes([&] { return t.popups() == 1 && t.shownMoney() == t.money(); }, 60));
    t.step(30);
    t.back();
    ASSERT_TRUE(t.rests());
    EXPECT_EQ(t.server.times(sale.command), asked + 1);
    EXPECT_EQ(t.money() != before, booked);
    if (sale.command == command::buyItem) { EXPECT_EQ(PurchaseManager::getInstance()->hasItem("sapka", 1), booked); }

    t.server.meddler = {};
    t.setMoney({5000, 200});
    buy();
    ASSERT_TRUE(t.rests());
    EXPECT_NE(t.money(), (standin::Money{5000, 200}));
    EXPECT_EQ(t.shownMoney(), t.money());
  }
}

TEST(StorePage, OutlivesTheMonkey) {
  Shopper t;
  letMonkeyLoose(t, {.server = &t.server, .open = [] { delegate()->page("Store"); }});
}

struct StoreLooks : testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Language, StoreLooks, testing::Values("en", "de", "ar"), [](auto& info) { return info.param; });

// Shows all screens, so that a missing picture fails the test, and keeps pictures of them to look at.
TEST_P(StoreLooks, AllScreens) {
  const std::map<std::string, float> widths{{"en", 1280}, {"de", 960}, {"ar", 1600}};
  Shopper t({.size = {widths.at(GetParam()), 720}, .language = GetParam()});
  auto shoot = [&](const std::string& name) {
    t.step(60);
    t.keepPicture("store-" + GetParam() + "-" + name);
  };
  for (int id : {2, 12}) QXAssetManager::getInstance()->markNew("head", id);
  t.server.player().timed["x2_gold"] = t.server.player().timed["stadiumTourch"] = t.server.world.now() + 80'000;
  SpecialProductManager::getInstance()->getSpecialProductData(true);
  t.enterStore();
  t.slide(1);
  shoot("head");
  for (const auto& [tab, tiles] : {std::pair{"Hat", 6}, {"Combine", 1}, {"Special Power", 7}, {"x2", 0}, {"Stadium", 4}}) {
    t.openTab(tab);
    t.slide(tiles);
    shoot(toLower(tab).substr(0, 3));
  }
  t.tap("Purchase");
  shoot("color");
  t.settle();
  openNotEnoughCurrency(Currency::gold, "", true);
  shoot("poor-gold");
  t.settle();
  t.tap("gold");
  shoot("market");
  t.settle();
  openNotEnoughCurrency(Currency::diamonds);
  shoot("poor-diamonds");
}

}  // namespace
