// What the rest of the game makes of a purchase.
#include "core/Commands.h"
#include "game/figure/Api.h"
#include "game/figure/PlayerActorPlatform.h"
#include "game/items/PopupSelectItems.h"
#include "game/items/PowerPick.h"
#include "game/online/Commands.h"
#include "game/page/Api.h"
#include "game/page/Match.h"
#include "game/result/PopupGameEnd.h"
#include "game/skills/Api.h"
#include "game/stadium/Api.h"
#include "net/SocketTCP.h"
#include "progress/events/Api.h"
#include "progress/missions/Api.h"
#include "progress/missions/MissionService.h"
#include "standin/Matches.h"
#include "standin/answers/Progress.h"
#include "store/Shopper.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"

namespace {

struct Owner : Shopper {
  void buyOn(const char* tab) {
    openTab(tab);
    slideTo("Purchase");
    confirmPurchase();
  }
  FPlayerStyle onPodium() { return static_cast<PlayerActorPlatform*>(find("podium"))->figure->getStyle(); }
  void logInAnew() {
    logIn(server);
    settle();
  }

  void meetBob() {
    const standin::Match& made = server.matches().make({.players = {server.player().id, server.player("bob").id}});
    launchMatch({.params = serverParams(Json::parse(server.matches().whereIs(made).text())), .multiplayerMatch = true});
    ASSERT_TRUE(comes([] { return delegate()->pageState == pages::Game && !delegate()->pageSwitching; }));
    standin::Person& bob = server.as("bob");
    ASSERT_TRUE(bob.ask(Session::JoinMatch, {{"id", "game"}, {"iid", made.iid}}).ok);
    bob.ask(command::ready, {{"ready", true}});
    ASSERT_TRUE(comes([] { return Game::current()->match().stage.popupSelectItems->popup->isOpen(); }));
  }
};

TEST(AfterPurchase, ItShowsAtHomeAndInTheNextMatch) {
  Owner t;
  t.server.player().powers.clear();
  t.enterStore({{"Nav", "X2"}});
  const int slots = PowerRules::ofComingMatch().slots;
  for (int tiles : {0, 4}) {  // double gold, extra power
    t.slide(tiles);
    t.confirmPurchase();
    ASSERT_TRUE(t.rests());
  }
  for (const char* tab : {"Stadium", "Hat"}) {
    t.buyOn(tab);
    ASSERT_TRUE(t.rests());
  }
  const int hat = t.server.latest(command::buyItem).number("objectid");
  t.openTab("Special Power");
  t.tap("Purchase");
  ASSERT_TRUE(t.rests());

  t.open("Modes");
  EXPECT_EQ(t.onPodium().sapka, hat);
  t.settle();

  ASSERT_NO_FATAL_FAILURE(t.meetBob());
  Match& match = Game::current()->match();
  EXPECT_EQ(PowerRules::ofComingMatch().slots, slots + 1);
  t.tap("plustime");
  match.stage.popupSelectItems->close();
  ASSERT_TRUE(t.comes([&] { return match.context.matchStarted; }));
  EXPECT_EQ(match.stage.myPlayer()->getStyle().sapka, hat);  // from the record that the opponent gets, too
  EXPECT_TRUE(match.context.gameSettings.flag(sformat("p%d_stadiumDrum", match.context.mySide)));
  EXPECT_EQ(match.context.gameSettings.array(sformat("p%ditems", match.context.mySide)).size(), 1u);
  EXPECT_TRUE(match.end.record.doubleGoldOn);
}

TEST(AfterPurchase, ANewLoginBringsTheOutfitAndWhatWasNeverAnswered) {
  Owner t;
  t.enterStore();
  t.buyOn("Hat");
  ASSERT_TRUE(t.rests());
  const int hat = t.user().getSapka();

  t.server.meddler = [](int number, const auto& honest) {
    const standin::Answer answer = honest();
    return number == command::buyItem ? standin::Answer{} : answer;
  };
  t.buyOn("Tail");
  ASSERT_TRUE(t.comes([&] { return t.server.times(command::buyItem) == 2; }));
  t.user().setStyle({});
  t.logInAnew();

  EXPECT_EQ(t.onPodium().sapka, hat);
  EXPECT_TRUE(PurchaseManager::getInstance()->hasItem("kuyruk", t.server.latest(command::buyItem).number("objectid")));
  EXPECT_EQ(t.shownMoney(), t.money());
  EXPECT_EQ(t.server.times(command::buyItem), 2);
}

TEST(AfterPurchase, AnOkWithoutBalancesEndsWithTheServers) {
  Owner t;
  t.enterStore();
  t.server.meddler = [](int number, const auto& honest) {
    const standin::Answer answer = honest();
    return number == command::buyItem || number == command::specialProduct ? standin::plain({{"status", "ok"}}) : answer;
  };
  t.buyOn("Hat");
  ASSERT_TRUE(t.rests());
  EXPECT_LT(t.money().gold, 5000);
  EXPECT_TRUE(t.sees(intFormat(t.money().gold)));

  t.buyOn("Stadium");
  ASSERT_TRUE(t.sees("Failed"));
  EXPECT_LT(t.money().diamonds, 200);
  EXPECT_TRUE(t.comes([&] { return t.shownMoney() == t.money(); }));
}

TEST(AfterPurchase, MissionsAndEventsHearOfIt) {
  Owner t;
  int fetched = 0;
  t.server.world.subject<standin::Events>().announce({.type = "purchaseItem", .reward = {"gold", 1234}});
  EventManager::getInstance()->fetchEvents(true, [&] { ++fetched; });
  DailyMissionManager::getInstance()->fetchMissionData([&] { ++fetched; }, true);
  ASSERT_TRUE(t.comes([&] { return fetched == 2; }));
  t.enterStore({{"Nav", "Discount"}});
  auto& missions = MissionService::get().today.missions;
  missions = {{.type = DailyMissionEventType::BuyItemAbovePrice, .target = 850, .paramText = "Hat", .singleEvent = true},
              {.type = DailyMissionEventType::BuyDiscountItem, .target = 1}};

  t.slide(4);
  t.confirmPurchase();
  EXPECT_TRUE(t.sees("1.234"));
  EXPECT_TRUE(missions[0].completed);
  EXPECT_TRUE(missions[1].completed);
}

TEST(AfterPurchase, APermanentDecorationIsNotSoldAgain) {
  Owner t;
  t.server.answer(command::specialItemTimes,
                  [](const Json&) { return R"({"status":"ok","result":{"stadiumDrum":900,"permanent":{"stadiumDrum":true}}})"; });
  t.server.delay(command::specialItemTimes, 3);
  SpecialProductManager::getInstance()->loggedOut();  // forgets the times, as if none had come since the title
  t.enterStore();
  t.openTab("Stadium");
  ASSERT_TRUE(t.sees("Permanent"));
  EXPECT_FALSE(t.find("Purchase"));
}

}  // namespace
