#include "Monkey.h"
#include "PlayedMatch.h"
#include "Sight.h"
#include "game/online/OnlinePlay.h"
#include "progress/Winner.h"
#include "progress/bags/Api.h"
#include "progress/bags/BagService.h"
#include "progress/bags/Commands.h"
#include "progress/missions/MissionService.h"

namespace {

struct BagOwner : Winner {
  void showBag(standin::Bags::Bag bag) {
    bags().of(server.player()) = bag;
    home()->setUp();
  }
  static TimedBag* home() {
    for (Node* child : Page::current()->content()->children())
      if (auto* bag = dynamic_cast<TimedBag*>(child)) return bag;
    return nullptr;
  }
  void showFullBag() {
    showBag({.balls = standin::Bags::goal});
    ASSERT_TRUE(sees("3/3"));
  }
};

TEST(Bag, CountsDownAndThenCollects) {
  BagOwner t;
  t.showBag({.readyAt = t.server.world.now() + 600});
  t.step(150);
  t.keepPicture("bag-waiting");
  t.tap("bag");
  t.tap("Okay");
  EXPECT_FALSE(TimedBag::canReceiveBalls());
  t.skip(600);
  ASSERT_TRUE(t.sees("0/3"));
  EXPECT_TRUE(TimedBag::canReceiveBalls());

  t.server.answer(command::bagState, [](const Json&) { return R"({"status":"ok","result":{}})"; });
  t.home()->setUp();
  t.tap("bag");
  EXPECT_TRUE(t.comes([&] { return t.findText(tr("Bag will open after you win %i more matches!", 3)); }));
}

TEST(Bag, TakesNoMoreBallsThanItLacks) {
  FakeServer server;
  server.world.subject<standin::Bags>().of(server.player()) = {.balls = 1};
  PlayedMatch t({}, &server);
  t.begin();
  int done = 0;
  TimedBag::receiveBall(3, [&] { ++done; });
  t.idle(55);
  t.keepPicture("bag-ball");
  t.idle(240);
  EXPECT_EQ(done, 1);
  EXPECT_TRUE(BagService::get().clock.full());
  EXPECT_FALSE(t.find("bag"));
}

TEST(Bag, ABallThatTheServerHasCountedCountsOnce) {
  FakeServer server;
  standin::Bags::Bag& bag = server.world.subject<standin::Bags>().of(server.player());
  bag = {};  // open for balls
  PlayedMatch t({}, &server);
  t.begin();
  bag.balls = 1;
  TimedBag::bagCountChanged();
  TimedBag::receiveBall();
  t.idle(5);
  TimedBag::updateBagCountIfNecessary();  // the next match begins while it flies
  t.idle(120);
  EXPECT_EQ(BagService::get().clock.bagCompletion, 1);
}

using BagAfterMatch = OnlinePlay;

TEST_F(BagAfterMatch, AWinBringsItsBallAndCompletesTheEvent) {
  server.world.subject<standin::Bags>().of(server.player()) = {.balls = standin::Bags::goal - 1};
  server.world.subject<standin::Events>().announce({.type = "playMatchNormal", .reward = {"diamond", 77}});
  BagService::get().fetch({});
  EventManager::getInstance()->fetchEvents(true);
  ASSERT_NO_FATAL_FAILURE(playBob());
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  runOutHostedClock();
  tap("Get Reward");
  ASSERT_TRUE(resultComes());
  EXPECT_TRUE(sees("3/3", 40));
  EXPECT_EQ(server.world.subject<standin::Bags>().of(server.player()).balls, standin::Bags::goal);
}

TEST(Bag, OpensWithThreePrizesCompletesItsEventAndWaitsAgain) {
  BagOwner t;
  t.announce({.type = "openBag", .reward = {"diamond", 7}});
  t.bags().contents = {{"gold", 1500}, {"freeze", 3}, {"head", 5}};
  t.showFullBag();
  t.keepPicture("bag-full");
  t.server.delay(command::openBag, 3);
  t.tap("bag");
  t.tap("bagToOpen");
  EXPECT_EQ(std::ranges::count(t.played(), "audio/bagZip.wav"), 0) << "before the server has answered";
  ASSERT_TRUE(t.comes([&, until = engine::seconds() + 4] { return engine::seconds() > until; }));
  t.keepPicture("bag-shut");
  for (int i = 0; i < 5; ++i) t.tap("bagToOpen");
  t.keepPicture("bag-open");
  EXPECT_TRUE(t.findText("1.500"));
  t.tap("getReward");
  ASSERT_TRUE(t.comes([] { return !PopupTimedBagOpen::isActive(); }));
  t.tap("getReward");
  EXPECT_EQ(t.money(), (standin::Money{6500, 207}));
  EXPECT_TRUE(t.agreesWithServer());
  EXPECT_TRUE(t.sees("bag"));
  EXPECT_FALSE(BagService::get().clock.ready());
}

// A match that others begin closes the bag before the answer, or before a tap.
TEST(Bag, GivesItsPrizesAlsoToWhoDoesNotSeeThem) {
  BagOwner t;
  for (const auto& [answerTime, booster, item] :
       {std::tuple{2.f, Booster::doubleGold, "x2_gold"}, {0.f, Booster::doublePoints, "x2_point"}}) {
    SCOPED_TRACE(item);
    t.bags().contents = {{"gold", 1500}, {item, 3600}, {"freeze", 1}};
    t.showFullBag();
    t.server.delay(command::openBag, answerTime);
    t.tap("bag");
    ASSERT_TRUE(t.hears(command::openBag, answerTime > 0 ? 1 : 2));
    t.pass(.5f);
    launchMatch({});
    ASSERT_TRUE(t.arrivesOn(pages::Game));
    EXPECT_TRUE(t.agreesWithServer());
    EXPECT_TRUE(t.knowsOf(booster));
    t.open("Modes");
    t.closeAll();
  }
}

TEST(Bag, OneThatCompletesAMissionLeadsToItsRewardOnceThatOfTheEventIsTaken) {
  BagOwner t;
  t.announce({.type = "openBag", .reward = {"diamond", 7}});
  DailyMission mission{.type = DailyMissionEventType::CompleteBag, .reward = 100};
  mission.target = mission.goal = 1;
  MissionService::get().today.begin({mission});
  t.showFullBag();
  t.tap("bag");
  for (int i = 0; i < 5; ++i) t.tap("bagToOpen");
  t.tap("getReward");
  ASSERT_TRUE(t.comes([&] { return !PopupTimedBagOpen::isActive() && t.find("getReward"); }));
  t.pass(3);
  EXPECT_FALSE(t.find("missionGold"));
  t.tap("getReward");
  EXPECT_TRUE(t.sees("missionGold"));
}

TEST(Bag, ComesBackWhenItsOpeningIsNotAnswered) {
  BagOwner t;
  t.showFullBag();
  t.server.answer(command::openBag, [](const Json&) { return ""; });
  t.tap("bag");
  t.tap("Okay");
  t.server.answer(command::openBag, {});
  t.tap("bag");
  EXPECT_TRUE(t.comes([&] { return t.money().gold > 5000; }));
}

bool showsFigure(const Node* in) { return dynamic_cast<const PlayerActor*>(in) || std::ranges::any_of(in->children(), showsFigure); }

TEST(Bag, ABoughtOneShowsItsItemAndLeadsToAFreshHomePage) {
  BagOwner t;
  const engine::Weak<Node> home = Page::current();
  openSummerBag("kombin", 201);
  t.step(40);  // it takes a tap once it has landed
  t.tap("bagToOpen");
  EXPECT_FALSE(showsFigure(sight::frontPopup()));
  t.tap("bagToOpen");
  t.step(40);
  t.keepPicture("bag-bought");
  EXPECT_TRUE(showsFigure(sight::frontPopup()));
  t.tap("getReward");
  EXPECT_TRUE(t.comes([&] { return home && t.find("newItems"); }));
  EXPECT_TRUE(t.comes([&] { return !home && delegate()->pageState == pages::Modes && t.popups() == 0; }));
}

TEST(Bag, StandsTheMonkey) {
  BagOwner t;
  t.showFullBag();
  t.tap("bag");
  letMonkeyLoose(t, {.server = &t.server});
}

}  // namespace
