#include <gmock/gmock.h>

#include "core/Commands.h"
#include "core/Signals.h"
#include "game/items/Api.h"
#include "game/skills/Api.h"
#include "store/Shopper.h"
#include "store/catalogue/Api.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct CatalogueOnly : testing::Test {
  bool take(const std::string& result) { return assets.parse150(R"({"status":"ok","result":{)" + result + "}}"); }
  bool takeDiscounts(const std::string& list) { return take(R"("available":{"head":{"5":"Y"}},"discountedItems":[)" + list + "]"); }

  engine::TestApp t{{.pictures = false}};
  QXAssetManager& assets = *QXAssetManager::getInstance();
  PurchaseManager& owned = *PurchaseManager::getInstance();
  StoreDiscountManager& discounts = *StoreDiscountManager::getInstance();
};

TEST_F(CatalogueOnly, ListsWhatIsOwnedThenFreeThenVideosThenByPrice) {
  owned.purchaseItem("head", 2);
  owned.purchaseItem("head", 3);
  ASSERT_TRUE(take(R"("available":{"head":{"6":"Y","5":"Y","4":"Y","3":"N","2":"Y","7":"N","150":"Y"},
                                   "gozluk":{"3":"Y","104":"Y"},"kombin":{"150":"Y"}},
                      "head":{"2":"900","3":"500","4":"0","5":"77","6":"300"},"gozluk":{"104":"42"},
                      "videoProducts":[{"type":"head","id":5,"watchCount":3}])"));
  EXPECT_THAT(assets.storeItems["head"], ElementsAre(3, 2, 4, 5, 6));
  EXPECT_THAT(assets.randomLookItems["head"], ElementsAre(4, 5, 6, 3, 2));
  EXPECT_THAT(assets.storeItems["gozluk"], ElementsAre(3));
  EXPECT_THAT(assets.storeItems["mask"], ElementsAre(3));
  EXPECT_THAT(assets.storeItems["kombin"], ElementsAre(150));
  EXPECT_EQ(assets.getPrice("mask", 3), 42);
  EXPECT_TRUE(assets.isHiddenItem("head", 3) && assets.isHiddenItem("head", 99));
  EXPECT_EQ(assets.getRandomItemWithRange("head", 900, 78), 6);
  EXPECT_EQ(assets.getRandomItemWithRange("head", 299, 78), 0);
}

TEST_F(CatalogueOnly, KeepsTheLastGoodOneAndSkipsNonsense) {
  ASSERT_TRUE(take(R"("available":{"head":{"5":"Y","-4":"Y","x":"Y","99999999999":"Y","6":"Y"}},"head":{"5":"70","6":-2099},
                      "discountedItems":[{"type":"head","id":5,"discount":900},{"type":"boat","id":1}],
                      "videoProducts":[{"type":"mask","id":2147483647},7])"));
  for (const char* broken : {"", "{", R"({"status":"error","result":{"available":{"head":{"9":"Y"}}}})", R"({"status":"ok"})",
                             R"({"status":"ok","result":{"available":{"head":[1,2]}}})"})
    EXPECT_FALSE(assets.parse150(broken)) << broken;
  EXPECT_THAT(assets.storeItems["head"], ElementsAre(6, 5));
  EXPECT_EQ(assets.getPrice("head", 6), 0);
  EXPECT_EQ(discounts.discountedPrice("head", 5, 70), 0);
  EXPECT_EQ(discounts.discountedItems.size(), 1u);
}

TEST_F(CatalogueOnly, AnItemIsNewOnceAndOnlyAfterTheFirstCatalogue) {
  const std::string more = R"("available":{"head":{"5":"Y"},"gozluk":{"104":"Y"}})";
  take(R"("available":{"head":{"5":"Y"}})");
  EXPECT_FALSE(assets.newItemsAvailable());
  take(more);
  take(more);
  EXPECT_THAT(assets.newItems["mask"], ElementsAre(3));
  assets.itemViewed("mask", 3);
  take(more);
  EXPECT_FALSE(assets.newItemsAvailable());

  assets.countryChanged();
  take(R"("available":{"head":{"8":"Y"}})");
  EXPECT_FALSE(assets.newItemsAvailable());
}

TEST_F(CatalogueOnly, OnlyAFurtherDiscountIsNews) {
  takeDiscounts(R"({"type":"head","id":5,"discount":10})");
  takeDiscounts(R"({"type":"head","id":5,"discount":33},{"type":"head","id":0,"discount":10})");
  EXPECT_FALSE(assets.newItemsAvailable());
  discounts.suppressNextNotice = true;
  takeDiscounts(R"({"type":"head","id":6,"discount":10})");
  EXPECT_FALSE(assets.newItemsAvailable());
  takeDiscounts(R"({"type":"head","id":7,"discount":10},{"type":"head","id":8,"discount":10})");
  EXPECT_TRUE(assets.newItemsAvailable());
  discounts.discountsSeen();
  takeDiscounts(R"({"type":"head","id":8,"discount":10},{"type":"head","id":7,"discount":10})");
  takeDiscounts(R"({"type":"head","id":8,"discount":10})");
  EXPECT_FALSE(assets.newItemsAvailable()) << "one has been bought";
  takeDiscounts(R"({"type":"head","id":9,"discount":10})");
  EXPECT_TRUE(assets.newItemsAvailable());
  takeDiscounts("");
  EXPECT_FALSE(assets.newItemsAvailable());
}

TEST_F(CatalogueOnly, WhoOwnsNothingMayGetNoListAtAll) {
  owned.purchaseItem("head", 5);
  for (const auto& [reply, listHasCome] : {std::pair("{}", false),
                                           {R"({"error":"busy","result":null})", false},
                                           {R"({"result":{"purchases":7}})", false},
                                           {R"({"result":{"watched_video_products":[]}})", true}}) {
    owned.loadPurchasesFromJSON(Json::parse(reply));
    EXPECT_EQ(owned.listHasCome(), listHasCome) << reply;
  }
  EXPECT_TRUE(owned.hasItem("head", 5)) << "bought meanwhile";
}

TEST_F(CatalogueOnly, AllowsThreeVideosInThreeHours) {
  constexpr double start = 1'800'000'000;
  for (int i = 0; i < 3; ++i) {
    t.date(start + 100 * i);
    EXPECT_EQ(owned.nextVideoTime(), 0);
    owned.videoWatchedForItem("head", 5);
  }
  EXPECT_EQ(owned.nextVideoTime(), 10600);
  t.date(start + 10801);
  EXPECT_EQ(owned.nextVideoTime(), 0);
  owned.videoWatchedForItem("head", 5);
  EXPECT_EQ(owned.nextVideoTime(), 99);
}

bool fetchEnds(Shopper& t) {
  bool ended = false;
  QXAssetManager::getInstance()->fetchStoreData([&](bool, float) { ended = true; });
  return t.comes([&] { return ended; });
}

TEST(CatalogueFetch, OutlastsARefusalAndAnswersEveryCaller) {
  Shopper t;
  auto& assets = *QXAssetManager::getInstance();
  const int before = t.server.times(command::catalogue);
  int ended = 0;
  t.server.refuse(command::catalogue);
  assets.fetchStoreData([&](bool, float) { ++ended; });
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::catalogue) >= before + 2; }));
  assets.fetchStoreData([&](bool, float) { ++ended; });
  EXPECT_EQ(assets.getPrice("head", 2), 250);
  EXPECT_EQ(ended, 0);

  t.server.answer(command::catalogue, {});
  EXPECT_TRUE(t.comes([&] { return ended == 2; }));
  EXPECT_TRUE(assets.parseFromCache());
  EXPECT_EQ(purchasableStoreGameItems().back().key, "explodeBall10");
  EXPECT_GT(getGameItemByName("freeze").price(), 0);

  EXPECT_TRUE(PurchaseManager::getInstance()->hasItem("yaka", 1));
  putAccountAside();
  EXPECT_FALSE(PurchaseManager::getInstance()->hasItem("yaka", 1));
}

TEST(CatalogueFetch, NothingIsNewBeforeItIsKnownWhatIsOwned) {
  Shopper t;
  auto& assets = *QXAssetManager::getInstance();
  t.shop().giveItem(t.server.player(), "sapka", 6);
  ASSERT_TRUE(fetchEnds(t) && t.comes([] { return PurchaseManager::getInstance()->hasItem("sapka", 6); }));
  StoreDiscountManager::getInstance()->discountsSeen();

  assets.forget();  // as after a restart
  t.server.mute(command::ownedItems);
  ASSERT_TRUE(fetchEnds(t));
  EXPECT_FALSE(assets.newItemsAvailable());
  t.server.mute(command::ownedItems, false);
  ASSERT_TRUE(t.comes([] { return PurchaseManager::getInstance()->hasItem("sapka", 6); }));
  EXPECT_FALSE(assets.newItemsAvailable());
  EXPECT_EQ(StoreDiscountManager::getInstance()->getItemDiscount("sapka", 6), 0);
}

TEST(CatalogueFetch, AnswersOfTheWrongShapeLeaveWhatWasKnown) {
  Shopper t;
  auto& assets = *QXAssetManager::getInstance();
  t.server.answer(command::catalogue, [](const Json&) { return R"({"status":"ok"})"; });
  for (const char* purchases : {"", R"("purchases":null)", R"("purchases":{})", R"("purchases":7)"}) {
    t.server.answer(command::ownedItems, [purchases](const Json&) { return sformat(R"({"status":"ok","result":{%s}})", purchases); });
    ASSERT_TRUE(fetchEnds(t));
    EXPECT_TRUE(PurchaseManager::getInstance()->hasItem("yaka", 1)) << purchases;
  }

  assets.forget();  // as after a restart
  EXPECT_TRUE(assets.storeItems["head"].empty()) << "and now it has an entry, as when the store's tab was opened";
  ASSERT_TRUE(fetchEnds(t));
  EXPECT_THAT(assets.storeItems["head"], testing::Contains(2));
}

TEST(Goods, EveryKindOfPrizeHasAPictureAndACaption) {
  Play t;
  const std::pair<const char*, int> prizes[] = {{"gold", 3000},  {"diamond", 9}, {"spin", 2},    {"head", 79},       {"mask", 2},
                                                {"yaka", 3},     {"krampon", 2}, {"sapka", 5},   {"gozluk", 4},      {"kuyruk", 1},
                                                {"kombin", 202}, {"freeze", 1},  {"x2_gold", 1}, {"stadiumDrum", 1}, {"gozluk", 104}};
  Node* sheet = engine::page()->add<Box>({.z = 1000}, Color{40, 60, 120}, engine::frame());
  int i = 0;
  for (const auto& [kind, value] : prizes) {
    Node* cell = sheet->add<Node>({.at = {float(i % 5) * 240 + 160, 600 - float(i / 5) * 230}});
    cell->add<Box>({.anchor = engine::corner::center}, Color{0, 0, 0, 60}, Vec2{170, 170});
    EXPECT_THAT(addItemPicture(cell, kind, value, 170)->children(), testing::SizeIs(1)) << kind;
    EXPECT_NE(itemCaption(kind, value), "") << kind;
    ++i;
  }
  t.step();
  t.keepPicture("goods");
  EXPECT_FALSE(QXAssetManager::getInstance()->textureMissing);

  EXPECT_THAT(addItemPicture(sheet, "boat", 1, 50)->children(), IsEmpty());
  EXPECT_EQ(QXAssetManager::getInstance()->getActorTextureFileFromCache("player/head/31.png"), "nothing.png");
  EXPECT_TRUE(QXAssetManager::getInstance()->textureMissing);
}

}  // namespace
