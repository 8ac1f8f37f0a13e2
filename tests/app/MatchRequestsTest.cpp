#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "game/request/Api.h"
#include "social/profile/Api.h"

namespace {

struct MatchRequestsThreads : testing::Test {
  MatchRequestsThreads() {
    UserSettings::getInstance()->setGold(100);
    server.answer(5808, [](const Json&) { return R"({"status":"ok"})"; });  // the world doesn't know these people
  }
  void ask(const char* user, int bet = 0) {
    server.push(5805, Body{{"userid", user}, {"username", std::string("Mr ") + user}, {"goldValue", bet}}.text());
    ASSERT_TRUE(game.comes([&] { return d->matchRequestPopups.contains(user); }));
    game.step(8);
  }
  bool hears(int command, int times = 1) {
    return game.comes([&] { return server.times(command) == times; });
  }
  void agree(const std::string& info) {
    const Body place{{"ip", server.address()}, {"port", to_string(FakeServer::port)}};
    server.mute(203);  // the match page stays, waiting to be let in
    server.push(5804, Body{{"status", "ok"}, {"iid", "m1"}, {"server", place}, {"info", Body::literal("{" + info + "}")}}.text());
  }
  FakeServer server;
  Play game{&server, {.pictures = false}};  // the graphics driver's threads are not under test
  Delegate* d = delegate();
};

}  // namespace

TEST_F(MatchRequestsThreads, AreAnsweredOneByOne) {
  ask("7", 1500);
  EXPECT_TRUE(game.findText("Mr 7 wants to play a match with you, do you want to play? Bet: 1.500 Gold"));
  game.tap(game.findText("Yes"));  // though he has only 100 gold
  EXPECT_TRUE(hears(5806));
  EXPECT_EQ(server.times(5808), 0);

  ask("8");
  EXPECT_FALSE(game.findText("Bet"));
  ask("8");
  EXPECT_EQ(d->matchRequestPopups.size(), 1u);
  ask("9");
  game.tap(game.findText("Yes"));
  EXPECT_TRUE(hears(5808));
  game.tap(game.findText("No"));  // after the yes to another one
  EXPECT_TRUE(hears(5806, 2));

  ask("10");
  server.push(5809, R"({"userid":"10"})");
  EXPECT_TRUE(game.comes([&] { return !game.findText("Mr 10"); }));
  EXPECT_EQ(server.times(5806), 2);
}

TEST_F(MatchRequestsThreads, SayWhenTheGameIsGone) {
  server.answer(5808, [](const Json&) { return R"({"status":"error"})"; });
  ask("7");
  game.tap(game.findText("Yes"));
  game.dismiss("Game is not available.");
  d->acceptMatchRequest("8", {});
  game.dismiss("Game is not available.");
  for (const char* nowhere : {R"({"status":"ok","info":{}})", R"({"status":"ok","iid":"m1","server":{"ip":"127.0.0.1"}})"}) {
    server.push(5804, nowhere);
    ASSERT_TRUE(game.comes([&] { return game.findText("Failed to retrieve game information."); }, 3)) << nowhere;
    EXPECT_EQ(d->pageState, pages::Modes);
    game.step(8);
    game.tap(game.findText("Okay"));
  }
}

TEST_F(MatchRequestsThreads, StayAboveAScreenThatWasOnItsWayButNotAboveALostLine) {
  server.delay(command::playerData, 1);
  showUserProfile(server.player("bob").idText());
  ask("7");
  ASSERT_TRUE(game.sees("Add As Friend"));
  EXPECT_TRUE(game.findText("Mr 7"));
  server.forgetSessions();
  server.drop();
  game.dismiss("The connection to the server was lost.");
  EXPECT_TRUE(game.arrivesOn(pages::Splash));
}

TEST_F(MatchRequestsThreads, SayNothingOverALostLine) {
  server.mute(5808);
  ask("7");
  game.tap(game.findText("Yes"));
  ASSERT_TRUE(hears(5808));
  server.forgetSessions();
  server.drop();
  ASSERT_TRUE(game.comes([&] { return game.findText("Connection Lost"); }));
  game.step(20);
  EXPECT_FALSE(game.findText("Failed!"));
}

TEST_F(MatchRequestsThreads, AreTakenUpAgainAfterALostAnswer) {
  const Json request = Json::parse(R"({"userid":"7","username":"Mr 7"})");
  server.mute(5808);
  d->onReceiveMatchRequest(request, true, true);  // the notification was opened
  EXPECT_TRUE(hears(5808));
  game.pass(16);
  EXPECT_EQ(d->pendingMatchRequestUser, "7");
  server.mute(5808, false);
  game.background();
  game.foreground();
  EXPECT_TRUE(game.comes([&] { return d->pendingMatchRequestUser.empty(); }, 20));
  EXPECT_FALSE(game.findText("Failed!"));

  server.mute(5808);
  d->onReceiveMatchRequest(request, true, true);
  server.push(5809, R"({"userid":"7"})");
  EXPECT_TRUE(game.comes([&] { return d->pendingMatchRequestUser.empty(); }, 3));
}

// A resumed line repeats an unanswered yes. The game must not send another one then, because the server would refuse it.
TEST_F(MatchRequestsThreads, AreAcceptedOnceThoughTheLineBreaks) {
  server.mute(5808);
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, true);
  ASSERT_TRUE(hears(5808));
  server.mute(5808, false);
  server.answer(5808, [asked = 0](const Json&) mutable { return asked++ ? R"({"status":"error"})" : R"({"status":"ok"})"; });
  server.drop();
  ASSERT_TRUE(game.comes([&] { return d->pendingMatchRequestUser.empty(); }));
  game.pass(1);
  EXPECT_FALSE(game.findText("Failed!"));
  agree(R"("time":60)");
  EXPECT_TRUE(hears(5801)) << "nobody else is to take up the player's own";
}

TEST_F(MatchRequestsThreads, AreOverWithTheLogin) {
  server.mute(5808);
  d->acceptMatchRequest("8", {});
  ASSERT_TRUE(hears(5808));
  d->justLoggedIn = true;
  game.open("Splash");
  ASSERT_TRUE(game.arrivesOn(pages::Modes));
  agree(R"("time":60)");
  ASSERT_TRUE(game.arrivesOn(pages::Game));
  EXPECT_FALSE(d->match.teamWallMatch);
  EXPECT_EQ(server.times(5801), 0);
}

TEST_F(MatchRequestsThreads, AreDeclinedWhenThePageGoesAndWaitUntilTheNextOneStands) {
  ask("7");
  d->page("Menu", true);
  for (const char* user : {"8", "9"}) server.push(5805, Body{{"userid", user}, {"username", std::string("Mr ") + user}}.text());
  server.push(5809, R"({"userid":"9"})");
  EXPECT_TRUE(hears(5806));
  EXPECT_EQ(server.latest(5806).text("userid"), "7");
  ASSERT_TRUE(game.sees("Mr 8"));
  EXPECT_FALSE(game.findText("Mr 9"));

  launchIfFree({}, .2f);  // a match that somebody else starts
  EXPECT_TRUE(hears(5806, 2));
}

// The question was open already when the player tapped the notification.
TEST_F(MatchRequestsThreads, FromANotificationAreNotDeclinedAfterTheYes) {
  ask("7", 50);  // replaced by a request without a bet
  ask("7");
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, true);
  EXPECT_TRUE(hears(5808));
  EXPECT_FALSE(game.findText("Mr 7"));
  agree(R"("time":60)");
  ASSERT_TRUE(game.arrivesOn(pages::Game));
  EXPECT_EQ(server.times(5806), 0);
}

// A notification doesn't name the bet.
TEST_F(MatchRequestsThreads, AboutGoldAreAnsweredByHandWhateverTheNotificationSays) {
  const Json request = Json::parse(R"({"userid":"7","username":"Mr 7"})");
  for (const bool opened : {true, false}) {
    SCOPED_TRACE(opened);
    ask("7", 50);
    d->onReceiveMatchRequest(request, true, opened);
    game.background();
    game.foreground();
    game.pass(1);
    EXPECT_EQ(server.times(5808), 0);
    ASSERT_TRUE(game.findText("Bet: 50 Gold"));
    game.tap("No");
  }
}

TEST_F(MatchRequestsThreads, AboutGoldTakeNoYesToAnEarlierOne) {
  server.mute(5808);
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, true);
  ASSERT_TRUE(hears(5808));
  game.pass(16);  // its answer is lost
  ask("7", 50);
  game.background();
  game.foreground();
  game.pass(1);
  EXPECT_EQ(server.times(5808), 1);
  EXPECT_TRUE(game.findText("Bet: 50 Gold"));
}

TEST_F(MatchRequestsThreads, AreNotShownOffline) {
  game.playOffline();
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, false);  // held back during a match
  game.step(10);
  EXPECT_FALSE(game.findText("Mr 7"));
}

// The page may change before the answer comes.
TEST_F(MatchRequestsThreads, HaveAnAnswerOnWhateverPage) {
  const Json request = Json::parse(R"({"userid":"7","username":"Mr 7"})");
  server.answer(5808, [](const Json&) { return R"({"status":"error"})"; });
  server.delay(5808, 1);
  d->onReceiveMatchRequest(request, true, true);
  ASSERT_TRUE(hears(5808));
  game.open("Menu");
  EXPECT_TRUE(game.comes([&] { return d->pendingMatchRequestUser.empty(); }, 5));
  EXPECT_FALSE(game.findText("Failed!"));

  agree(R"("time":60)");  // so this match is the player's own wish
  ASSERT_TRUE(game.arrivesOn(pages::Game));
  EXPECT_EQ(server.times(5801), 0);
}

TEST_F(MatchRequestsThreads, FromTheNotificationThatStartsTheGameAreAcceptedAtHome) {
  d->justLoggedIn = true;
  game.open("Splash");
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, true);
  EXPECT_TRUE(hears(5808));
  EXPECT_EQ(d->pageState, pages::Modes);
  EXPECT_EQ(server.times(5806), 0);
}

// The player's own invitation stands on the team's wall all the while.
TEST_F(MatchRequestsThreads, TellWhoseMatchItIs) {
  server.answer(5800, [](const Json&) { return R"({"status":"ok"})"; });
  for (const bool tooLate : {true, false}) {
    SCOPED_TRACE(tooLate);
    server.answer(5808, [tooLate](const Json&) { return tooLate ? R"({"status":"error"})" : R"({"status":"ok"})"; });
    bool invited = false;
    openTeamMatchRequest([&](int) { invited = true; });
    game.tap("Request Match");
    ASSERT_TRUE(game.comes([&] { return invited; }));
    if (tooLate) {
      d->acceptMatchRequest("8", {});
      game.dismiss("Game is not available.");
    }
    ask("7");
    game.tap("Yes");
    if (tooLate) game.dismiss("Game is not available.");
    agree(R"("time":60)");
    ASSERT_TRUE(game.arrivesOn(pages::Game));
    EXPECT_EQ(d->match.teamWallMatch, tooLate);
    game.open("Modes");
  }
}

TEST_F(MatchRequestsThreads, LeadToTheMatch) {
  d->acceptMatchRequest("7", {});
  d->match.roomType = leagueId::star;
  agree(R"("ball":2,"matches":1,"stadium":4,"time":60,"goalarea":1.25,"leagueID":9,"goldValue":100)");
  EXPECT_TRUE(hears(5801));  // nobody else is to wait for the player
  ASSERT_TRUE(game.comes([&] { return d->pageState == pages::Game && !d->pageSwitching; }));
  const MatchSetup& match = d->match;
  EXPECT_TRUE(match.multiplayerMatch && match.teamWallMatch && match.stakeMatch);
  EXPECT_EQ(match.roomType, leagueId::amateur);
  EXPECT_EQ(match.entryPrice, 100);
  EXPECT_EQ(match.roomFeatures, (std::set{RoomFeature::chaos, RoomFeature::noSuperPowers}));
  const std::map<std::string, std::string> params{{"ranked", "false"},
                                                  {"iid", "m1"},
                                                  {"serverip", server.address()},
                                                  {"serverport", to_string(FakeServer::port)},
                                                  {"params_ball", "2"},
                                                  {"params_goalarea", "1.25"},
                                                  {"params_matches", "1"},
                                                  {"params_stadium", "4"},
                                                  {"params_time", "60"},
                                                  {"params_leagueID", "9"},
                                                  {"params_goldValue", "100"}};
  EXPECT_EQ(d->pageParams, params);

  server.push(5805, R"({"userid":"8"})");
  EXPECT_TRUE(hears(5806));  // nobody is asked during a match
  game.open("Modes");
  EXPECT_FALSE(match.multiplayerMatch || match.stakeMatch);
  EXPECT_EQ(match.entryPrice, 0);
}
