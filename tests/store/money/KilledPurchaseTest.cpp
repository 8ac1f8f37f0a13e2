// The game is killed in the middle of each purchase for gold or diamonds, and started again.
#include "Restarts.h"
#include "core/Commands.h"
#include "game/items/Api.h"
#include "game/stadium/Api.h"
#include "store/Shopper.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/money/Commands.h"

namespace {

constexpr standin::Money purse{5000, 200};

struct Ware {
  const char* name;
  int command;
  void (*buy)(Shopper&);
  bool (*shownAsBought)(Shopper&);
};

void buyOnTab(Shopper& t, const char* tab) {
  t.openTab(tab);
  t.slideTo("Purchase");
  t.confirmPurchase();
}

void buyPack(Shopper& t) {
  t.openTab("Special Power");
  t.tap("Purchase");
}

void buyGoldPacket(Shopper& t) {
  openMarket();
  t.tap("packet1");
  t.tap("55");
}

const Ware wares[] = {
    {"item", command::buyItem, [](Shopper& t) { buyOnTab(t, "Hat"); },
     [](Shopper&) { return PurchaseManager::getInstance()->hasItem("sapka", 1); }},
    {"power pack", command::buyPowerUp, buyPack, [](Shopper&) { return purchasableStoreGameItems()[0].count > 0; }},
    {"booster", command::specialProduct, [](Shopper& t) { buyOnTab(t, "x2"); },
     [](Shopper&) { return SpecialProductManager::getInstance()->getX2TimeLeft(Booster::doubleGold) > 0; }},
    {"stadium item", command::specialProduct, [](Shopper& t) { buyOnTab(t, "Stadium"); },
     [](Shopper&) { return SpecialProductManager::getInstance()->getStadiumTimeLeft(StadiumItem::drums) > 0; }},
    {"gold", command::buyGold, buyGoldPacket, [](Shopper& t) { return t.user().getGold() > purse.gold; }},
};

enum class KillAt { refused, booked, answered };
void PrintTo(KillAt moment, std::ostream* out) { *out << std::array{"refused", "booked", "answered"}[size_t(moment)]; }

struct KilledPurchase : testing::TestWithParam<KillAt> {
  void buyUntilKilled(Shopper& t, const Ware& ware) {
    t.setMoney(purse);
    t.server.meddler = [&](int number, const auto& honest) {
      if (number != ware.command) return honest();
      const standin::Answer answer = GetParam() == KillAt::refused ? standin::refusal("Not now") : honest();
      if (GetParam() != KillAt::answered) game.kill(&t.server);
      return answer;
    };
    ware.buy(t);
    ASSERT_TRUE(t.comes([&] { return t.money() != purse && t.shownMoney() == t.money(); }));
    game.kill(&t.server);
  }

  void expectAsTheServerHasIt(Shopper& t, const Ware& ware) {
    SCOPED_TRACE(ware.name);
    const bool paid = GetParam() != KillAt::refused;
    EXPECT_TRUE(t.comes([&] { return ware.shownAsBought(t) == paid && t.shownMoney() == t.money(); }));
    EXPECT_EQ(t.money() != purse, paid);
    standin::World atTheKill;
    atTheKill.restore(game.savedWorld());
    EXPECT_EQ(t.money(), atTheKill.player("ada").money()) << "nothing is sent again";
  }

  Restarts game;
};
INSTANTIATE_TEST_SUITE_P(, KilledPurchase, testing::Values(KillAt::refused, KillAt::booked, KillAt::answered));

// Each start looks at what the one before has bought, and then buys the next.
TEST_P(KilledPurchase, NothingIsPaidTwiceLostOrFalselyShown) {
  for (size_t next = 0; next <= std::size(wares); ++next) {
    const bool buys = next < std::size(wares);
    const bool killed = game.run([&] {
      Shopper t(game.device(), game.address, game.savedWorld());
      t.enterStore();
      if (next > 0) expectAsTheServerHasIt(t, wares[next - 1]);
      if (!buys) return;
      EXPECT_FALSE(wares[next].shownAsBought(t)) << wares[next].name;
      buyUntilKilled(t, wares[next]);
    });
    ASSERT_EQ(killed, buys) << "start " << next;
  }
}

}  // namespace
