#include "standin/Matches.h"

#include <gtest/gtest.h>

#include <functional>

#include "core/MatchSetup.h"
#include "engine/Testing.h"
#include "match/MatchHost.h"
#include "rooms/hosted/Commands.h"
#include "standin/FakeServer.h"
#include "standin/MatchCommands.h"

namespace standin {
namespace {

struct StandInMatches : testing::Test {
  StandInMatches() {
    matches.rules = match::Rules{.length = 2, .skills = {}, .waitUs = 0, .countdownUs = 0};
    matches.leagues[3] = {.entry = {.gold = 500}, .prize = {.gold = 900}};
  }
  bool join(Person& person, const std::string& iid) { return person.ask(say::joinMatch, {{"id", "game"}, {"iid", iid}}).ok; }
  Match& kickOff(const std::string& iid) {
    for (Person* person : {&ada, &bob}) EXPECT_TRUE(join(*person, iid));
    for (Person* person : {&ada, &bob}) person->ask(say::ready);
    return *matches.find(iid);
  }
  std::string search() {
    for (Person* person : {&ada, &bob}) person->ask(say::search, {{"active", true}, {"leagueID", 3}});
    t.step();
    return ada.latest(say::matchFound).text("iid");
  }
  Match& searchAndKickOff() { return kickOff(search()); }
  void lead(Match& match, int left, int right) {
    match.host().state.players[0].score = left;
    match.host().state.players[1].score = right;
  }
  Json playOut(Match& match, int left, int right) {
    lead(match, left, right);
    const int before = ada.times(say::result);
    EXPECT_TRUE(t.until([&] { return ada.times(say::result) > before; }));
    return ada.latest(say::result);
  }
  int gold(const char* name) { return server.player(name).money().gold; }

  engine::TestApp t{engine::TestApp::Options{.pictures = false}};
  FakeServer server;
  Matches& matches = server.matches();
  Person &ada = server.as("ada"), &bob = server.as("bob"), &eve = server.as("eve");
};

TEST_F(StandInMatches, CreditsBothAndRematchesWhenBothAgree) {
  Match& first = searchAndKickOff();
  EXPECT_EQ(gold("ada"), 4500);
  EXPECT_EQ(playOut(first, 1, 2).number("won"), 2);
  EXPECT_EQ(gold("ada"), 4500);
  EXPECT_EQ(gold("bob"), 5400);
  EXPECT_EQ(server.player("bob").points, 3);
  EXPECT_EQ(server.player("ada").lastMatches, "0");

  ada.ask(say::askRematch, {{"code", "PROMO"}});
  EXPECT_EQ(bob.times(say::rematchAsked), 0);
  ada.ask(say::askRematch);
  EXPECT_TRUE(ada.ask(say::withdrawRematch).silent);
  EXPECT_EQ(bob.times(say::withdrawRematch), 1);
  bob.ask(say::acceptRematch);  // too late
  ada.ask(say::askRematch);
  bob.ask(say::declineRematch);
  EXPECT_EQ(ada.times(say::rematchDeclined), 1);
  EXPECT_EQ(ada.times(say::rematchAgreed), 0);

  ada.ask(say::askRematch);
  bob.ask(say::acceptRematch);
  EXPECT_EQ(playOut(kickOff(bob.latest(say::rematchAgreed).text("iid")), 1, 1).number("won", -1), 0);
  EXPECT_EQ(gold("ada"), 4450);  // of a draw each gets half the prize
}

TEST_F(StandInMatches, LetsAResidentTakeASearchWhoReallyPlays) {
  matches.rules->length = 60;
  ada.ask(say::search, {{"active", true}});
  bob.ask(say::search, {{"active", true}, {"leagueID", 3}});
  bob.ask(say::search, {{"active", false}});
  EXPECT_FALSE(t.until([&] { return ada.times(say::matchFound); }, 7.5f));
  ASSERT_TRUE(t.until([&] { return ada.times(say::matchFound); }, 1));
  join(ada, ada.latest(say::matchFound).text("iid"));
  ada.ask(say::ready);
  ASSERT_TRUE(t.until([&] { return ada.times(say::result); }, 200));
  EXPECT_GE(ada.latest(say::result).number("p2Score"), 2 + ada.latest(say::result).number("p1Score")) << ada.latest(say::result).dump();
  EXPECT_EQ(bob.times(say::matchFound), 0);
}

TEST_F(StandInMatches, AMatchWithoutAPrizeHasNoBonus) {
  matches.bonusOneIn = 1;
  searchAndKickOff();
  EXPECT_GT(matches.latest()->plan.bonus, 1);
  matches.leagues[3].prize = {};
  searchAndKickOff();
  EXPECT_EQ(matches.latest()->plan.bonus, 1);
}

TEST_F(StandInMatches, PlaysASeriesUnderOneIdAndPaysTheBetOnce) {
  int ends = 0;
  Match& match = matches.make({.players = {ada.player, bob.player},
                               .entry = {.gold = 100},
                               .prize = {.gold = 200},
                               .winsNeeded = 2,
                               .ended = [&](const MatchResult&) { ++ends; }});
  for (auto [left, right] : {std::pair{1, 0}, {0, 0}, {0, 1}, {2, 0}}) {
    EXPECT_EQ(ends, 0);
    playOut(kickOff(match.iid), left, right);
  }
  EXPECT_EQ(ada.latest(say::result).object("series").dump(), "[2,1]");
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(gold("ada"), 5100);
  EXPECT_EQ(gold("bob"), 4900);
  EXPECT_EQ(server.player("ada").points, 0);
  EXPECT_FALSE(join(ada, match.iid));
}

TEST_F(StandInMatches, WhoLeavesASeriesOrLetsTheOtherWaitLosesHisBetOnlyIfHeIsBehind) {
  const struct {
    const char* way;
    std::function<void(const std::string& iid, Person& stays, Person& goes)> end;
  } ways[] = {{"leaves", [](auto&, Person&, Person& goes) { goes.ask(say::leaveMatch); }},
              {"does not come",
               [this](auto& iid, Person& stays, Person&) {
                 t.step(40, 1);  // both may look at the result for a while
                 EXPECT_TRUE(join(stays, iid));
                 t.step(31, 1);
               }},
              {"picks no powers", [this](auto& iid, Person& stays, Person& goes) {
                 for (Person* person : {&stays, &goes}) EXPECT_TRUE(join(*person, iid));
                 stays.ask(say::ready);
                 t.step(61, 1);
               }}};
  for (const auto& [way, end] : ways)
    for (auto [stays, goes] : {std::pair{&ada, &bob}, {&bob, &ada}}) {
      for (const char* player : {"ada", "bob"}) server.player(player).startWith({.gold = 5000});
      const Match& match =
          matches.make({.players = {ada.player, bob.player}, .entry = {.gold = 100}, .prize = {.gold = 200}, .winsNeeded = 2});
      playOut(kickOff(match.iid), 1, 0);
      const int before = stays->times(say::opponentLeft);
      end(match.iid, *stays, *goes);
      EXPECT_EQ(stays->times(say::opponentLeft), before + 1) << way;
      const int won = stays == &ada ? 100 : 0;
      EXPECT_EQ(gold("ada"), 5000 + won) << way;
      EXPECT_EQ(gold("bob"), 5000 - won) << way;
    }
}

TEST_F(StandInMatches, GivesBackWhatEachHasPaidWhenTheServerEnds) {
  const std::string iid = matches.make({.players = {ada.player, bob.player}, .entry = {.gold = 100}}).iid;
  server.player("bob").startWith({.gold = 30});  // the rest is spent since he agreed
  kickOff(iid);
  EXPECT_EQ(gold("ada"), 4900);
  EXPECT_EQ(gold("bob"), 0);
  matches.callOffAll();
  EXPECT_EQ(gold("ada"), 5000);
  EXPECT_EQ(gold("bob"), 30);
}

TEST_F(StandInMatches, LeavesNobodyWaitingForARematchWithOneWhoHasGone) {
  playOut(searchAndKickOff(), 1, 0);
  ada.ask(say::askRematch);
  bob.connected = false;
  EXPECT_TRUE(t.until([&] { return ada.times(say::rematchDeclined); }, 30));

  bob.connected = true;
  bob.ask(say::askRematch);
  bob.ask(say::leaveMatch);
  EXPECT_TRUE(t.until([&] { return ada.times(say::withdrawRematch); }, 1));
}

TEST_F(StandInMatches, RelaysWordsToTheOtherAndToWatchers) {
  Match& match = searchAndKickOff();
  ASSERT_TRUE(join(eve, match.iid));
  eve.ask(say::ready);
  EXPECT_EQ(eve.times(say::settings), 1);
  EXPECT_EQ(bob.latest(say::watching).number("watching"), 1);

  bob.ask(say::chat, {{"text", "hi"}});
  EXPECT_EQ(ada.latest(say::chat).dump(), R"({"side":1,"text":"hi"})");
  ada.ask(say::emote, Body::literal("\3"));
  EXPECT_EQ(bob.times(say::emote), 1);
  EXPECT_EQ(eve.latest(say::chat).dump(), R"({"side":0,"smiley":3})");
  eve.ask(say::chat, {{"text", "boo"}});
  EXPECT_EQ(bob.times(say::chat), 0);

  playOut(match, 0, 0);
  EXPECT_EQ(eve.times(say::result), 1);
}

TEST_F(StandInMatches, GivesBackAPowerThatCannotBePaid) {
  searchAndKickOff();
  EXPECT_TRUE(ada.ask(say::usePower, {{"item", "freeze"}, {"diamondPrice", 150}}).silent);
  EXPECT_EQ(ada.ask(say::usePower, {{"item", "clone"}, {"diamondPrice", 150}}).whole.text("item"), "clone");
  EXPECT_EQ(server.player("ada").money().diamonds, 50);
}

TEST_F(StandInMatches, TakesFromAPlayersStockOnlyWhatHeHasPicked) {
  auto& stock = server.player("ada").powers = {{"clone", 2}, {"freeze", 2}};
  const std::string& iid = matches.make({.players = {ada.player, bob.player}}).iid;
  for (Person* person : {&ada, &bob}) join(*person, iid);
  ada.ask(say::pickPowers, {{"items", std::vector<std::string>{"freeze"}}});
  kickOff(iid);
  for (const char* power : {"clone", "freeze"}) EXPECT_TRUE(ada.ask(say::usePower, {{"item", power}}).silent);
  EXPECT_EQ(stock, (std::map<std::string, int>{{"clone", 2}, {"freeze", 1}})) << "rooms hand out powers of their own";
}

TEST_F(StandInMatches, EndsWhenAPlayerGoes) {
  matches.rules->length = 90;
  lead(searchAndKickOff(), 0, 1);
  bob.ask(say::leaveMatch);
  EXPECT_TRUE(ada.latest(say::result).flag("withoutpoint"));
  EXPECT_EQ(gold("ada"), 5000);

  searchAndKickOff();
  bob.connected = false;
  ASSERT_TRUE(t.until([&] { return ada.times(say::result) == 2; }, 20));
  EXPECT_EQ(ada.latest(say::result).text("type"), "PlayerPacketLoss");
  EXPECT_EQ(gold("ada"), 5400);

  join(ada, matches.make({.players = {ada.player, eve.player}, .entry = {.gold = 100}}).iid);  // Eve never comes
  ASSERT_TRUE(t.until([&] { return ada.times(say::opponentLeft); }, 60));
  EXPECT_EQ(gold("ada"), 5400);
}

TEST_F(StandInMatches, ABetOrATeamMatchIsWonByWhoeverStaysThoughTheOtherWasAhead) {
  const MatchPlan bet{.players = {ada.player, bob.player}, .entry = {.gold = 100}, .prize = {.gold = 200}};
  const MatchPlan ofTeams{.players = {ada.player, bob.player}, .league = leagueId::team, .ranked = true};
  for (const MatchPlan& plan : {bet, ofTeams}) {
    lead(kickOff(matches.make(plan).iid), 0, 1);
    bob.ask(say::leaveMatch);
    EXPECT_FALSE(ada.latest(say::result).flag("withoutpoint")) << plan.league;
  }
  EXPECT_EQ(gold("ada"), 5100);
}

TEST_F(StandInMatches, WhoLeavesARankedMatchLosesPointsAndFansAlsoBeforeTheKickOff) {
  Player &leaver = server.player("ada"), &robot = server.player("robot");
  auto costs = [&](const char* moment, const std::function<void()>& leave) {
    leaver.points = leaver.supporters = 100;
    leave();
    EXPECT_LT(leaver.points, 100) << moment;
    EXPECT_LT(leaver.supporters, 100) << moment;
  };
  join(ada, search());
  costs("before the kick-off", [&] { ada.ask(say::leaveMatch); });
  searchAndKickOff();
  costs("in play", [&] { ada.ask(say::leaveMatch); });
  robot.resident = true;
  const Body report{{"type", "PlayerDisconnect"}, {"won", 2}, {"score2", 3}, {"userid1", leaver.idText()}, {"userid2", robot.idText()}};
  costs("against a robot", [&] { ada.ask(say::result, report); });
}

TEST_F(StandInMatches, AreListedWithTheTimePlayedOrTheGoldenGoal) {
  auto listed = [this] { return eve.ask(command::liveList).result.array("matches").at(0); };
  matches.rules->timed = false;
  searchAndKickOff();
  EXPECT_TRUE(t.until([&] { return listed().number("second") == 3; }, 4));

  bob.ask(say::leaveMatch);
  matches.rules->timed = matches.rules->goldenGoal = true;
  searchAndKickOff();
  EXPECT_FALSE(listed().flag("golden"));
  EXPECT_TRUE(t.until([&] { return listed().flag("golden"); }, 4));
}

TEST_F(StandInMatches, LendsARobotAndTakesItsReport) {
  ada.ask(say::search, {{"active", true}, {"offlineMode", true}, {"leagueID", 3}});
  ASSERT_TRUE(t.until([&] { return ada.times(say::robotFound); }, 2));
  const auto users = ada.latest(say::robotFound).array("users");
  const Body report{{"won", 1}, {"score1", 2}, {"userid1", users[0].text("id")}, {"userid2", users[1].text("id")}, {"leagueid", 3}};
  EXPECT_EQ(ada.ask(say::result, report).whole.number("p1Score"), 2);
  EXPECT_EQ(gold("ada"), 5400);
}

}  // namespace
}  // namespace standin
