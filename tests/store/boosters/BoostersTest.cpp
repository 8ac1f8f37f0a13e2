#include "core/Ask.h"
#include "store/Customer.h"
#include "store/boosters/Api.h"

namespace {

struct Boosted : Customer {
  SpecialProductManager& products = *SpecialProductManager::getInstance();

  void serverSays(const std::string& result) {
    server.answer(command::specialItemTimes, [result](const Json&) { return R"({"status":"ok","result":)" + result + "}"; });
    Alive waiting;
    bool received = false;
    products.onDataReceived(waiting, [&] { received = true; });
    products.getSpecialProductData(true);
    ASSERT_TRUE(comes([&] { return received; }));
  }
};

TEST(Boosters, CountDownAndOutlastABadAnswer) {
  Boosted t;
  t.serverSays(R"({"x2_gold":86400,"extra_power":60.0,"stadiumFlag":1e30,"permanent":{"stadiumFlag":true,"stadiumDrum":1}})");
  EXPECT_TRUE(Stored<bool>("ExtraPowerActive"));
  EXPECT_TRUE(t.products.isStadiumPermanent(StadiumItem::flags));
  EXPECT_FALSE(t.products.isStadiumPermanent(StadiumItem::drums) || t.products.isStadiumPermanent(StadiumItem::bundle));
  EXPECT_LE(t.products.getStadiumTimeLeft(StadiumItem::flags), 1e9);
  t.sleep(100);
  EXPECT_EQ(t.products.getX2TimeLeft(Booster::doubleGold), 86300);
  EXPECT_EQ(t.products.getX2TimeLeft(Booster::extraPower), 0);

  t.server.refuse(command::specialItemTimes);
  const int asked = t.server.times(command::specialItemTimes);
  t.products.getSpecialProductData(false);
  t.products.getSpecialProductData(true);
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::specialItemTimes) == asked + 1; }));
  t.comes([] { return false; }, .3f);
  EXPECT_GT(t.products.getX2TimeLeft(Booster::doubleGold), 86000);
  t.products.getSpecialProductData(false);
  EXPECT_TRUE(t.comes([&] { return t.server.times(command::specialItemTimes) == asked + 2; }));
}

TEST(Boosters, AreAllThePlayersInOfflinePlay) {
  Play t;
  const auto& products = *SpecialProductManager::getInstance();
  EXPECT_TRUE(t.comes([&] { return products.isStadiumPermanent(StadiumItem::bundle); }, 3));
  EXPECT_GT(products.getX2TimeLeft(Booster::extraPower), 0);
}

TEST(Boosters, BadgesCloseRanksAndLeadToTheStore) {
  Boosted t;
  t.serverSays(R"({"x2_gold":900,"x2_point":30,"combined_ticket":900})");
  t.products.addX2ItemBadges(openPopup<PopupBase>());
  t.step(30);
  const float stride = t.find("booster combined_ticket")->pos().x;
  EXPECT_GT(stride, 0);
  t.sleep(30);
  t.step(30);
  EXPECT_FALSE(t.find("booster x2_point"));
  EXPECT_FLOAT_EQ(t.find("booster x2_gold")->pos().x, -stride / 2);
  t.tap(t.find("booster combined_ticket")->toScreen({}));
  EXPECT_EQ(delegate()->pageState, pages::Store);
  EXPECT_EQ(delegate()->pageParams["item"], "3");
}

}  // namespace
