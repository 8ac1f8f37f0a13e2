#include "DoubleClick.h"
#include "Monkey.h"
#include "rooms/RoomPlay.h"
#include "rooms/cups/Api.h"
#include "rooms/seasons/Api.h"
#include "rooms/seasons/RoomCard.h"
#include "rooms/seasons/SeasonRoom.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"
#include "store/offers/Api.h"
#include "store/offers/CornerOffer.h"

namespace {

enum { seasonBoard = 5600, seasonLeagues = 6002, roomCounts = 6003, specialLeagues = 6010 };

struct RoomLists : RoomPlay {
  UserSettings& user = *UserSettings::getInstance();

  void show(void (*opener)(Fn), int league = 0) {
    closeAll();
    delegate()->match.roomType = league;
    opener({});
    ASSERT_TRUE(sees("Entrance Cost"));
    step(40);
  }
  void tapCard() {
    tap(Vec2{.5_w, .45_h});
    step(20);
  }
  bool isCentred(const std::string& name) {
    const Node* label = findText(name);
    return label && std::abs(label->toScreen({}).x - .5_w) < 5;
  }
  void own(standin::Money money, int fans = 100) {
    server.player().startWith(money);
    server.player().supporters = fans;
    user.setGold(money.gold);
    user.setDiamond(money.diamonds);
    user.setSupporters(fans);
  }
  void winAgainstBob(int league) {
    ASSERT_TRUE(arrivesOn(pages::Game));
    ASSERT_NO_FATAL_FAILURE(pairWithBob(league));
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(kickOff());
    ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
  }
  void SetUp() override {
    ASSERT_TRUE(comes([] { return delegate()->mainSocket->hasLatencyData(); }));
  }
};

TEST_F(RoomLists, ASeasonRoomTakesItsEntryPaysItsPrizeAndComesFirstAfterwards) {
  own({.gold = 3000});
  show(openSeasonRooms, leagueId::legend);
  tapCard();
  dismiss("Entrance Cost : 2.500", "Yes");
  tapCard();  // too late to matter
  ASSERT_NO_FATAL_FAILURE(winAgainstBob(leagueId::legend));
  EXPECT_EQ(server.player().money().gold, 5500);
  EXPECT_EQ(user.getGold(), 5500);

  tap("settings");
  tap("exit");
  ASSERT_TRUE(arrivesOn(pages::Menu));
  EXPECT_TRUE(comes([&] { return isCentred("Legend"); }));
}

TEST_F(RoomLists, ADoubleClickThatOpensTheRoomsEntersNone) {
  closeAll();
  const Vec2 button = find("startMatch")->toScreen({});
  doubleClick(*this, button, [&] { return findText("Amateur"); });
  step(60);
  EXPECT_EQ(delegate()->pageState, pages::Menu);
  tap(button);
  EXPECT_TRUE(arrivesOn(pages::Game));
}

TEST_F(RoomLists, AWaitingOfferCoversNoInfoButton) {
  engine::Weak<ButtonImage>& offer = BundleOfferManager::getInstance()->minimizedOfferButton;
  offer = addCornerOffer(Corner::left, "popup/bundleoffer/offer-icon.png", 3600, {});
  for (auto open : {openSeasonRooms, openSpecialRooms, openCups}) {
    SCOPED_TRACE(open == openCups ? "cups" : "rooms");
    open({});
    tap("info");
    EXPECT_TRUE(comes([] { return Play::popups() == 2; }));
    closeAll();
    step(30);
    EXPECT_TRUE(offer->shown());
  }
}

TEST_F(RoomLists, TooManyFansLeadToTheNextRoomWhichIsAlwaysAffordable) {
  own({.gold = 40}, 251);
  show(openSeasonRooms);
  EXPECT_TRUE(isCentred("Star"));
  press(Vec2{.3_w, .5_h});
  drag(Vec2{.3_w + 100_u, .5_h});
  step(15);
  release();
  step(40);
  tapCard();
  dismiss("more than 250 fans");
  step(60);
  tapCard();
  EXPECT_TRUE(findText("Entrance Cost : 40"));

  own({}, 250);
  show(openSeasonRooms);
  tapCard();
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_FALSE(context().setup.stakeMatch);
}

TEST_F(RoomLists, WhatIsShortIsNamedUnlessATicketPays) {
  own({.gold = 499, .diamonds = 9});
  const std::tuple<void (*)(Fn), int, const char*> cases[] = {{openSeasonRooms, leagueId::legend, "enough gold to play"},
                                                              {openSeasonRooms, leagueId::fantastic, "enough diamond"},
                                                              {openSpecialRooms, leagueId::fireball, "Free Room"}};
  for (auto [opener, league, told] : cases) {
    show(opener, league);
    tapCard();
    EXPECT_TRUE(findText(told)) << told;
  }

  for (const char* booster : {"combined_ticket", "x2_gold"}) server.player().timed[booster] = server.world.now() + 600;
  SpecialProductManager::getInstance()->getSpecialProductData(true);
  ASSERT_TRUE(comes(RoomTerms::entryIsWaived));
  show(openSeasonRooms, leagueId::legend);
  EXPECT_TRUE(isCentred("10.000"));
  tapCard();
  EXPECT_TRUE(findText("Entrance Cost : Free"));
}

TEST_F(RoomLists, ACardTellsWhatABoosterDoubles) {
  own({.gold = 3000});
  const std::tuple<const char*, const char*, const char*> cases[] = {{"x2_point", "6", "5.000"}, {"x2_gold", "3", "10.000"}};
  for (const auto& [booster, points, prize] : cases) {
    server.player().timed = {{booster, server.world.now() + 600}};
    const int asked = server.times(command::specialItemTimes);
    SpecialProductManager::getInstance()->getSpecialProductData(true);
    ASSERT_TRUE(hears(command::specialItemTimes, asked + 1));
    pass(.5f);
    show(openSeasonRooms, leagueId::legend);
    EXPECT_TRUE(isCentred(prize)) << booster;
    const Node* caption = findText("Points");
    const auto value = std::next(std::ranges::find(caption->parent()->children(), caption));
    EXPECT_EQ(static_cast<const Label*>(*value)->text(), points) << booster;
  }
}

TEST_F(RoomLists, ASpecialRoomIsPlayedByItsRule) {
  show(openSpecialRooms, leagueId::bomb);
  tapCard();
  dismiss("in Bomb Room room", "Yes");
  ASSERT_NO_FATAL_FAILURE(winAgainstBob(leagueId::bomb));
  EXPECT_TRUE(context().setup.specialRoomMatch && context().has(RoomFeature::bombBall) && context().onlineRules.bomb);
  EXPECT_EQ(server.player().money().gold, 6000);

  tap("settings");
  tap("exit");
  ASSERT_TRUE(arrivesOn(pages::Menu));
  EXPECT_TRUE(comes([&] { return isCentred("Bomb Room"); }));
}

TEST_F(RoomLists, SpecialRoomsAreKeptOnlyWhenTheyCameAndTheBusiestLeadsNextTime) {
  server.refuse(specialLeagues, "Closed today");
  server.answer(roomCounts, [](const Json&) { return R"({"result": {"league-10": {"searching": 1234, "playing": "9"}}})"; });
  openSpecialRooms();
  dismiss("Closed today");

  server.answer(specialLeagues, [](const Json&) {
    return R"({"result": {"leagues": [{"leagueId": 8}, 5, {"leagueId": 7}, {"leagueId": 10, "price": 2000000000, "length": "x"}]}})";
  });
  ASSERT_TRUE(comes([&] { return server.times(roomCounts) > 1; }));
  show(openSpecialRooms);
  show(openSpecialRooms);
  EXPECT_EQ(server.times(specialLeagues), 2);
  EXPECT_TRUE(isCentred("Random Item"));
  EXPECT_TRUE(findText("1.234"));
}

TEST_F(RoomLists, CountsThatAreNoneReadAsNobodyInTheSeasonsRoomsAlone) {
  const std::tuple<void (*)(Fn), int, const char*> cases[] = {{openSeasonRooms, leagueId::legend, "0"},
                                                              {openSpecialRooms, leagueId::bomb, "1.234"}};
  for (auto [opener, league, shown] : cases) {
    auto tell = [&, key = sformat("league-%i", league)](const char* counts) {
      server.answer(roomCounts, [=](const Json&) { return sformat(R"({"result": {"%s": %s}})", key, counts); });
      const int asked = server.times(roomCounts);
      ASSERT_TRUE(comes([&] { return server.times(roomCounts) > asked + 1; }));
    };
    show(opener, league);
    tell(R"({"searching": 1234})");
    EXPECT_TRUE(findText("1.234"));
    tell("null");
    EXPECT_EQ(bool(findText("1.234")), shown == std::string("1.234")) << league;
  }
}

TEST_F(RoomLists, ASilentLobbyCountsAsLost) {
  server.mute(seasonLeagues);
  openSeasonRooms();
  EXPECT_TRUE(comes([] { return delegate()->hasActiveLostConnectionPopup(); }, 30));
}

TEST_F(RoomLists, EntryAndPrizeHaveEachTheirCurrency) {
  const Json league = Json::parse(R"({"leagueId":12,"entryType":"diamond","entryPrice":5,"prizeType":"gold","price":90})");
  const MatchSetup setup = engine::make<SeasonRoom>(league, false)->match();
  EXPECT_TRUE(setup.entryInDiamonds && !setup.prizeInDiamonds);
}

TEST_F(RoomLists, ACardTakesItsColoursByNameOrNumber) {
  EXPECT_EQ(leagueColors("10,300,-5").face, (Color{10, 255, 0}));
  EXPECT_EQ(leagueColors("10,300,-5").edge, (Color{5, 140, 0}));
  EXPECT_EQ(leagueColors("Legend").face, leagueColors("amateur").face);
}

TEST_F(RoomLists, TheSeasonsEndNamesTheChampionAndTheOwnPlace) {
  server.answer(seasonBoard, [](const Json&) {
    return R"({"status": "ok", "result": {"leaderboard": [{"user": {"username": "Zlatko", "country": "HR"}}]}})";
  });
  for (auto [rank, place] : {std::pair{1, "1st"}, {112, "112th"}, {1023, "1.023rd"}}) {
    server.answer(command::playerRank,
                  [rank = rank](const Json&) { return sformat(R"({"status":"ok","result":{"players":"3400","rank":%i}})", rank); });
    server.world.season = user.season + 2;
    open("Menu");
    EXPECT_TRUE(sees(place) && sees("3.400") && sees("Zlatko")) << place;
  }
  EXPECT_EQ(server.latest(command::playerRank).text("season"), "last");
  step(60);
  tap(Vec2{.5_w, .5_h});
  EXPECT_TRUE(sees("Last Season"));
}

TEST_F(RoomLists, SurviveTheMonkey) {
  letMonkeyLoose(*this, {.server = &server, .open = [turn = 0]() mutable { ++turn % 2 ? openSeasonRooms() : openSpecialRooms(); }});
}

}  // namespace
