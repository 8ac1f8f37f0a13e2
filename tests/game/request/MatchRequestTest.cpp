#include "Monkey.h"
#include "core/Commands.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "game/online/OnlinePlay.h"
#include "game/page/Api.h"
#include "game/request/Api.h"
#include "game/request/MatchWish.h"
#include "game/skills/Api.h"
#include "game/stadium/Api.h"
#include "net/Session.h"
#include "standin/Matches.h"
#include "standin/Person.h"
#include "ui/ButtonImage.h"
#include "ui/lists/Rows.h"

namespace {

struct MatchRequest : OnlinePlay {
  const std::string bobsId = server.player("bob").idText();
  const Body aboutAda{{"userid", server.player("ada").idText()}};

  OptionRow& option(const char* title) { return *static_cast<OptionRow*>(find(title)); }
  std::string turn(const char* title, int by) {
    for (int i = 0; i < std::abs(by); ++i) tap(by > 0 ? option(title).up : option(title).down);
    return option(title).valueLabel->text();
  }
  void request() { tap("Request Match"); }
  bool waits() { return sees("Waiting For Player"); }
  void bobPlays() {
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(kickOff());
  }
};

}  // namespace

TEST_F(MatchRequest, BringsBothIntoAMatchWithTheChosenSettings) {
  openMatchRequest(bobsId);
  awaitPopup();
  EXPECT_EQ(turn("Stadium", -1), "Large");
  EXPECT_EQ(turn("bet", 1), "1.000");
  EXPECT_EQ(turn("game mode", 1), "Bomb");
  EXPECT_EQ(turn("seconds", -4), "240");
  EXPECT_EQ(turn("number of wins", -1), "2");
  EXPECT_EQ(turn("goal area", -1), "%75");
  tap("ball");
  request();
  ASSERT_TRUE(waits());
  EXPECT_EQ(server.latest(command::requestMatch).dump(),
            R"({"fid":")" + bobsId + R"(","time":240,"matches":2,"ball":2,"goalarea":0.75,"leagueID":20,"goldValue":1000,"stadium":2})");

  ASSERT_TRUE(bob.ask(command::acceptMatchRequest, aboutAda).ok);
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_EQ(bob.times(command::matchAgreed), 1);
  EXPECT_EQ(d->match.prize, 2000);
  EXPECT_TRUE(d->match.has(RoomFeature::bombBall));
  EXPECT_EQ(d->match.params.at("params_stadium"), "2");
  EXPECT_FALSE(d->match.teamWallMatch);
  EXPECT_EQ(server.times(command::cancelMatchRequest), 0);
  ASSERT_TRUE(hears(Session::JoinMatch));
  EXPECT_EQ(server.latest(Session::JoinMatch).object("params").dump(),
            R"({"ball":2,"goalarea":0.75,"matches":2,"stadium":2,"time":240,"leagueID":20,"goldValue":1000})");
}

TEST_F(MatchRequest, ADrawLeadsToTheNextMatchUntilOneHasWonTheBet) {
  const int gold = server.player().money().gold;
  openMatchRequest(bobsId);
  awaitPopup();
  EXPECT_EQ(turn("bet", 1), "1.000");
  EXPECT_EQ(turn("number of wins", -2), "1");
  request();
  ASSERT_TRUE(waits());
  ASSERT_TRUE(bob.ask(command::acceptMatchRequest, aboutAda).ok);
  ASSERT_TRUE(arrivesOn(pages::Game));
  ASSERT_NO_FATAL_FAILURE(bobPlays());
  runOutHostedClock();
  ASSERT_TRUE(sees("1 match to win"));
  result().nextMatchCallback();
  ASSERT_NO_FATAL_FAILURE(bobPlays());
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  runOutHostedClock();
  ASSERT_TRUE(sees("You Won"));
  EXPECT_FALSE(record().nextMatchVisible);
  EXPECT_EQ(UserSettings::getInstance()->getGold(), gold + 1000);
}

TEST_F(MatchRequest, NoAndWithdrawalEndOnBothSidesAndTheFourthIsHeldBack) {
  date(1'800'000'000);  // a whole minute
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  bob.ask(command::declineMatchRequest, aboutAda);
  ASSERT_TRUE(sees("Friend rejected your match request."));
  tap("Okay");
  EXPECT_EQ(popups(), 1u);

  for (int withdrawn : {1, 2}) {
    request();
    ASSERT_TRUE(waits());
    back();
    EXPECT_TRUE(comes([&] { return bob.times(command::matchRequestWithdrawn) == withdrawn; }));
  }
  EXPECT_FALSE(bob.ask(command::acceptMatchRequest, aboutAda).ok);

  request();
  ASSERT_TRUE(waits());
  back();
  pass(.5f);
  EXPECT_EQ(server.times(command::requestMatch), 3);
  EXPECT_EQ(server.times(command::cancelMatchRequest), 3);

  date(engine::epochSeconds() + 120);
  request();
  EXPECT_TRUE(hears(command::requestMatch, 4));
  while (countRequestTo(bobsId)) {}
  EXPECT_TRUE(countRequestTo("another"));
  date(engine::epochSeconds() - 1e7);
  EXPECT_TRUE(countRequestTo(bobsId));
}

TEST_F(MatchRequest, NeitherWaitsForOneWhoHasGone) {
  const Body toAda{{"fid", server.player("ada").idText()}};
  ASSERT_TRUE(bob.ask(command::requestMatch, toAda).ok);
  ASSERT_TRUE(sees("bob wants to play"));
  bob.connected = false;
  EXPECT_TRUE(comes([] { return popups() == 0; }, 15));

  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  EXPECT_TRUE(sees("Friend rejected your match request.", 15));
}

TEST_F(MatchRequest, JoinsTheLobbyAnewEvenWhereThePageWouldNot) {
  ASSERT_FALSE(d->hasNeedToConnectLobby());
  ASSERT_TRUE(hears(Session::JoinLobby, 2));  // the login's and the home page's
  const int before = server.times(Session::JoinLobby);
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  EXPECT_TRUE(hears(Session::JoinLobby, before + 1));
}

TEST_F(MatchRequest, CanBeTriedAgainAfterRefusalAndSilence) {
  openMatchRequest(bobsId);
  server.refuse(command::requestMatch, "Bob is asleep");
  request();
  ASSERT_TRUE(sees("Bob is asleep"));
  tap("Okay");

  server.answer(command::requestMatch, [](const Json&) { return ""; });
  request();
  ASSERT_TRUE(sees("Connection Error"));
  EXPECT_TRUE(hears(command::cancelMatchRequest, 1));
  tap("Okay");

  server.answer(command::requestMatch, {});
  request();
  EXPECT_TRUE(waits());
}

TEST_F(MatchRequest, IsWithdrawnWhenThePlayerLeaves) {
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  launchIfFree({.params = {{"iid", "a room's"}}});
  EXPECT_TRUE(comes([&] { return bob.times(command::matchRequestWithdrawn) == 1; }, 10));

  open("Modes");
  server.delay(command::requestMatch, 2);  // the player leaves before the answer comes
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(hears(command::requestMatch, 2));
  open("Menu");
  EXPECT_TRUE(comes([&] { return bob.times(command::matchRequestWithdrawn) == 2; }, 10));
}

// A match page keeps its popups until it goes.
TEST_F(MatchRequest, IsNotWithdrawnOnceItIsAgreedOnAMatchPage) {
  launchIfFree({.params = {{"iid", "a room's"}}});
  ASSERT_TRUE(arrivesOn(pages::Game));
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  ASSERT_TRUE(bob.ask(command::acceptMatchRequest, aboutAda).ok);
  ASSERT_TRUE(comes([&] { return d->match.multiplayerMatch && !d->pageSwitching; }));
  pass(1);
  EXPECT_EQ(server.times(command::cancelMatchRequest), 0);
}

TEST_F(MatchRequest, BetsOnlyWhatThePlayerHasAndNotTwiceInARow) {
  UserSettings::getInstance()->setGold(1000);
  openMatchRequest(bobsId);
  request();
  ASSERT_TRUE(waits());
  back();
  back();

  openMatchRequest(bobsId);  // after a request without a bet, the next may bet at once
  awaitPopup();
  EXPECT_EQ(turn("bet", -1), "0");
  EXPECT_EQ(turn("bet", 2), "0");
  EXPECT_EQ(turn("bet", 1), "1.000");
  request();
  ASSERT_TRUE(waits());
  back();
  back();

  date(engine::epochSeconds() + 100);
  openMatchRequest(bobsId);
  awaitPopup();
  EXPECT_TRUE(turn("bet", 1).starts_with("3 min"));
  request();
  ASSERT_TRUE(waits());
  EXPECT_EQ(server.latest(command::requestMatch).number("goldValue", -1), 0);
}

TEST_F(MatchRequest, GoesToTheTeamsWallWhoseBetOneMatchDecides) {
  int bet = -1;
  openTeamMatchRequest([&](int offered) { bet = offered; });
  awaitPopup();
  EXPECT_FALSE(find("number of wins"));
  turn("bet", 2);
  request();
  ASSERT_TRUE(comes([&] { return bet == 2500; }));
  EXPECT_EQ(popups(), 0u);
  EXPECT_EQ(server.latest(command::requestMatch).text("fid"), "0");

  ASSERT_TRUE(bob.ask(command::acceptMatchRequest, aboutAda).ok);
  ASSERT_TRUE(arrivesOn(pages::Game));
  EXPECT_TRUE(d->match.teamWallMatch);
  const int gold = server.player().money().gold;
  ASSERT_NO_FATAL_FAILURE(bobPlays());
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  runOutHostedClock();
  ASSERT_TRUE(arrivesOn(pages::Modes)) << "after one match, whatever the request says";
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() == gold + 2500; }));
}

TEST_F(MatchRequest, OutlivesTheMonkey) {
  letMonkeyLoose(*this, {.server = &server, .open = [this] { openMatchRequest(bobsId); }});
}
