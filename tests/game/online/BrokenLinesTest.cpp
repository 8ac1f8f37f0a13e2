#include "Monkey.h"
#include "OnlinePlay.h"
#include "game/hud/ScoreBoard.h"
#include "game/search/PopupSearchMatch.h"
#include "match/Wire.h"

namespace {

const standin::Aim matchLine{.line = standin::Line::Match};

struct Silence {
  const char* name;
  int command;
  const char* message;
  bool searchesAgain;
};
struct SilentServer : OnlinePlay, testing::WithParamInterface<Silence> {};
INSTANTIATE_TEST_SUITE_P(Online, SilentServer,
                         testing::Values(Silence{"Login", command::login, "Opponent disconnected", true},
                                         Silence{"Join", Session::JoinMatch, "Opponent disconnected", true},
                                         Silence{"Players", command::matchPlayers, "Opponent disconnected", true},
                                         Silence{"Profiles", command::playerData, "Connection attempt", false},
                                         Silence{"Ready", command::ready, "You failed connecting", true}),
                         [](auto& step) { return step.param.name; });

struct OneLineAfterTheOther : OnlinePlay, testing::WithParamInterface<std::array<standin::Line, 2>> {};
INSTANTIATE_TEST_SUITE_P(Online, OneLineAfterTheOther,
                         testing::Values(std::array{standin::Line::Match, standin::Line::Lobby},
                                         std::array{standin::Line::Lobby, standin::Line::Match}),
                         [](auto& lines) { return lines.param[0] == standin::Line::Match ? "MatchFirst" : "LobbyFirst"; });

TEST_P(SilentServer, EndsInAMessageAndASecondTryWorks) {
  server.mute(GetParam().command, true, matchLine);
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  if (GetParam().command == command::ready) {
    ASSERT_NO_FATAL_FAILURE(reachPick());
    game().stage.popupSelectItems->close();
  }
  dismiss(GetParam().message);

  server.mute(GetParam().command, false, matchLine);
  bob.ask(command::leaveMatch);
  if (!GetParam().searchesAgain) {
    ASSERT_TRUE(arrivesOn(pages::Menu));
    ASSERT_NO_FATAL_FAILURE(launch());
  }
  server.matches().searchPatience = 0;
  ASSERT_NO_FATAL_FAILURE(kickOff());
}

TEST_F(OnlinePlay, AMatchServerThatCannotBeReachedGivesARobot) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_TRUE(comes([&] { return server.times(command::search); }));
  server.push(command::matchServerAssigned, R"({"iid":"far","server":{"ip":"127.0.0.1","port":"1"}})");
  ASSERT_TRUE(comes([&] { return server.latest(command::search).flag("offlineMode"); }, 30));
  ASSERT_NO_FATAL_FAILURE(reachPick());
}

TEST_F(OnlinePlay, AFriendsServerThatCannotBeReachedLeadsHome) {
  ASSERT_NO_FATAL_FAILURE(launch({.params = {{"serverip", "127.0.0.1"}, {"serverport", "1"}}, .multiplayerMatch = true}));
  ASSERT_TRUE(sees("Connection attempt to Match Server"));
  EXPECT_EQ(delegate()->pageState, pages::Modes);
}

TEST_F(OnlinePlay, AnOpponentWhoLeavesDuringThePickLeadsToANewSearch) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  bob.ask(command::leaveMatch);
  dismiss("Opponent Left The Game");
  EXPECT_EQ(server.times(command::ready), 0);
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
}

TEST_F(OnlinePlay, AnOpponentWhoLeavesDuringThePickOfARematchIsToldOf) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  bob.ask(command::rematchAsk);
  dismiss("Opponent wants to re-match", "Yes");
  ASSERT_TRUE(comes([&] { return bob.times(command::rematchAgreed); }));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  bob.ask(command::leaveMatch);
  dismiss("Opponent Left The Game");
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
}

TEST_F(OnlinePlay, WhatIsToldLateOfOneWhoHasLeftMeetsNoNewSearch) {
  server.matches().onLobbyHost = true;
  server.delay(command::playerData, 8);
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_TRUE(comes([&] { return server.times(command::playerData) > 0; }));
  bob.ask(command::leaveMatch);
  dismiss("Opponent Left The Game");
  pass(10);
  EXPECT_FALSE(game().search.popupSearchMatch->opponent);
}

TEST_F(OnlinePlay, ABusyServerIsAskedThreeTimesWhoPlays) {
  struct Case {
    const char* refusal;
    int refused, asked;
  };
  for (const Case c : {Case{"There is no such player.", 99, 2}, Case{"Server is busy", 99, 6}, Case{"Server is busy", 4, 6}}) {
    SCOPED_TRACE(testing::Message() << c.refusal << " x " << c.refused);
    int asked = 0;
    server.meddler = [&](int id, const auto& honest) {
      return id == command::playerData && ++asked <= c.refused ? standin::refusal(c.refusal) : honest();
    };
    delegate()->forceFakePlayer = true;
    ASSERT_NO_FATAL_FAILURE(launch());
    if (c.refused == 99)
      dismiss("Connection attempt to Match Server was failed.");
    else
      ASSERT_NO_FATAL_FAILURE(reachPick());
    EXPECT_EQ(asked, c.asked);
  }
}

TEST_F(OnlinePlay, AnAnswerThatNamesThePlayerNeedsNoStatus) {
  server.meddler = [](int id, const auto& honest) {
    const standin::Answer answer = honest();
    if (id != command::playerData) return answer;
    return standin::plain({{"result", Body::literal(Json::parse(answer.payload).object("result").dump())}});
  };
  delegate()->forceFakePlayer = true;
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(reachPick());
  EXPECT_EQ(server.times(command::playerData), 2);
}

TEST_F(OnlinePlay, AServerThatSaysNothingOfAPlayerIsAskedOnceMore) {
  server.mute(command::playerData);
  delegate()->forceFakePlayer = true;
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_TRUE(comes([&] { return server.times(command::playerData); }));
  pass(16);
  server.mute(command::playerData, false);
  ASSERT_NO_FATAL_FAILURE(reachPick());
}

TEST_F(OnlinePlay, WhoLeavesWhileTheServerIsBusyHearsNoMoreOfIt) {
  server.refuse(command::playerData, "Server is busy");
  server.delay(command::leaveMatch, 2.8);
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_TRUE(comes([&] { return server.times(command::playerData) == 4; }));
  game().exit.exitAction();
  dismiss("you will lose points", "Yes");
  ASSERT_TRUE(arrivesOn(pages::Menu));
  pass(1);
  EXPECT_FALSE(findText("Connection attempt to Match Server"));
}

TEST_F(OnlinePlay, AMatchWhoseSnapshotsNeverComeIsCalledOff) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  server.weather = {.loss = 1, .towardsServer = false};
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  game().stage.popupSelectItems->close();
  ASSERT_TRUE(comes([] { return game().stage.pauseOverlay->visible(); }));
  dismiss("You failed connecting");
  server.weather = {};
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_TRUE(context().setup.robotMatch);
}

TEST_F(OnlinePlay, ASessionThatCannotBeResumedLeadsHome) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.forgetSessions(matchLine);
  server.drop(matchLine);
  ASSERT_TRUE(sees("Connection to Match Server was lost"));
  EXPECT_EQ(delegate()->pageState, pages::Menu);
  EXPECT_TRUE(delegate()->forceFakePlayer);
}

TEST_F(OnlinePlay, ALineThatIsLostAtTheResultLeavesItOpen) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  const int joins = server.times(Session::JoinLobby);
  server.forgetSessions(matchLine);
  server.drop(matchLine);
  EXPECT_TRUE(comes([&] { return server.times(Session::JoinLobby) > joins; })) << "where friends can ask for a match";
  EXPECT_FALSE(findText("Connection Lost"));
  EXPECT_TRUE(result().popup->isOpen());
}

TEST_F(OnlinePlay, ARematchWhoseServerCannotBeReachedLeadsHome) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  server.refusing = true;
  bob.ask(command::rematchAsk);
  dismiss("Opponent wants to re-match", "Yes");
  EXPECT_TRUE(sees("Connection attempt to Match Server"));
  EXPECT_EQ(delegate()->pageState, pages::Menu);
}

TEST_P(OneLineAfterTheOther, AServerThatIsGoneIsToldOfOnce) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  for (standin::Line line : GetParam()) {
    server.forgetSessions({.line = line});
    server.drop({.line = line});
    ASSERT_TRUE(sees("Connection Lost"));
    pass(5);
  }
  EXPECT_EQ(popups(), 1u);
  EXPECT_EQ(bool(findText("Connection to Match Server was lost")), GetParam()[0] == standin::Line::Match) << "hardly read yet";
  keepPicture("server-gone");
  dismiss("The connection to the server was lost.");
  EXPECT_TRUE(arrivesOn(pages::Splash));
}

TEST_F(OnlinePlay, AMatchThatLosesItsServerDuringThePickIsNotCalledOffBesides) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(reachPick());
  server.refusing = true;
  server.forgetSessions();
  server.drop();
  ASSERT_TRUE(sees("The connection to the server was lost."));
  pass(40);  // longer than the match server may stay silent
  EXPECT_FALSE(findText("Match is Canceled"));
}

TEST_F(OnlinePlay, AHostThatFallsSilentInPlayIsNotWaitedForForEver) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.weather = {.loss = 1, .towardsServer = false};
  ASSERT_TRUE(sees("You are experiencing connection problems"));
  ASSERT_TRUE(delegate()->matchSocket->connected());
  ASSERT_TRUE(sees("Connection to Match Server was lost", 40));
  EXPECT_EQ(delegate()->pageState, pages::Menu);
}

TEST_F(OnlinePlay, AWatcherReadsWhoseLineIsBad) {
  server.player("cleo").resident = true;
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player("bob").id, server.player("cleo").id}}));
  setup.spectating = true;
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  ASSERT_TRUE(comes([] { return context().matchStarted; }));
  const Label& left = *game().stage.scoreBoard->name1Label;
  bob.connected = false;
  EXPECT_TRUE(sees("Opponent is experiencing connection problems"));
  EXPECT_NE(left.tint(), Color{});
  bob.connected = true;
  ASSERT_TRUE(comes([] { return !game().stage.pauseOverlay->visible(); }));
  server.weather = {.loss = 1, .towardsServer = false};
  EXPECT_TRUE(sees("You are experiencing connection problems"));
  EXPECT_EQ(left.tint(), Color{});
}

TEST_F(OnlinePlay, AResultThatNeverComesIsNotWaitedForForEver) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.matches().latest()->join(server.as("ada").shared_from_this());  // this person gets Ada's result in place of the game
  runOutHostedClock();
  ASSERT_TRUE(comes([&] { return server.matches().latest()->stage() == standin::Match::Stage::Over; }));

  match::Snapshot last;
  last.state = hosted();
  last.stateTime = last.hostTime = last.state.time;
  std::string bytes;
  match::writeSnapshot(last, bytes);
  EXPECT_TRUE(comes(
      [&] {
        server.sendDatagram(match::datagram::snapshot, bytes, matchLine);
        return findText("Connection to Match Server was lost");
      },
      60));
  EXPECT_EQ(delegate()->pageState, pages::Menu);
}

TEST_F(OnlinePlay, ALineThatDiesInPlayLeadsHome) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.deafen(matchLine);
  ASSERT_TRUE(sees("Connection to Match Server was lost", 60));
  EXPECT_EQ(delegate()->pageState, pages::Menu);
}

TEST_F(OnlinePlay, TheMatchGoesOnAfterAMomentInTheBackground) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  background();
  for (int i = 0; i < 30; ++i) {
    sleep(.1);
    server.step();
  }
  foreground();
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  EXPECT_TRUE(comes([] { return context().lastScore1 == 1 && !context().connectionPause; }));
}

TEST_P(OnEitherLine, WhoStaysInTheBackgroundTooLongComesBackToADefeat) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  background();
  for (int i = 0; i < 600 && server.player().losses == 0; ++i) {
    sleep(.1);
    server.step();
  }
  foreground();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Lost);
}

TEST_P(OnEitherLine, ALineThatBreaksAtEveryStepStillLeadsToOneResult) {
  auto breakAndResume = [&] {
    const int connects = server.connects;
    server.drop();
    return comes([&] { return server.connects > connects && delegate()->mainSocket->connected(); });
  };
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_TRUE(comes([&] { return server.times(command::search); }));
  ASSERT_TRUE(breakAndResume());
  bob.ask(command::search, {{"id", "game"}, {"active", true}});
  ASSERT_TRUE(comes([&] { return server.times(Session::JoinMatch); }));
  ASSERT_TRUE(breakAndResume());
  bobJoins();
  for (int step : {command::matchPlayers, command::playerData}) {
    ASSERT_TRUE(comes([&] { return server.times(step); })) << step;
    ASSERT_TRUE(breakAndResume());
  }
  ASSERT_NO_FATAL_FAILURE(reachPick());
  server.drop();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  hosted().clock = .05;
  server.drop();
  ASSERT_TRUE(comes([] { return context().matchOver; }));
  server.drop();
  ASSERT_TRUE(resultComes(40));
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_EQ(record().goldStat.delta, 100);
  EXPECT_EQ(server.player().lastMatches, "2");
}

TEST_F(OnlinePlay, NeitherAFriendNorASpectatorWaitsForEver) {
  for (bool spectating : {false, true}) {
    const int first = server.player(spectating ? "cleo" : "ada").id;
    const standin::Match& made = server.matches().make({.players = {first, server.player("bob").id}});
    server.answer(Session::JoinMatch, [](const Json&) { return R"({"status":"ok"})"; });
    MatchSetup setup = privateSetup(made);
    setup.spectating = spectating;
    ASSERT_NO_FATAL_FAILURE(launch(setup));
    ASSERT_TRUE(comes([&] { return server.times(Session::JoinMatch) > spectating; }));
    pass(1);
    step(10 * (spectating ? 25 : 140), .1f);
    ASSERT_EQ(delegate()->pageState, pages::Game);
    dismiss("Match is Canceled");
    EXPECT_NE(delegate()->pageState, pages::Game);
  }
}

TEST_F(OnlinePlay, AStartBeforeThePlayersAreKnownIsNotTaken) {
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  ASSERT_TRUE(comes([&] { return server.times(Session::JoinMatch); }));
  server.pushBytes(command::everyoneReady, "", matchLine);
  server.push(command::matchSettings, R"({"sim":{},"goalarea":"1","ball":"1"})", matchLine);
  pass(4);
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_EQ(context().rules().length, 60);
}

TEST_F(OnlinePlay, AnOpponentWithoutDatagramsCancelsTheMatchAndTheNextOneWorks) {
  ASSERT_NO_FATAL_FAILURE(playBob());
  server.push(command::matchResult, R"({"type":"PacketLoss","badudpconn":true})", matchLine);
  dismiss("Opponent failed connecting");
  bob.ask(command::leaveMatch);
  ASSERT_NO_FATAL_FAILURE(pairWithBob());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_TRUE(record().rematchVisible);
}

TEST_F(OnlinePlay, TheMonkeyFindsHisWayHome) {
  server.matches().searchPatience = 0;
  server.matches().rules = match::Rules{.length = 3};
  letMonkeyLoose(*this,
                 {.server = &server, .open = [] { launchMatch({.stakeMatch = true, .prize = 200, .entryPrice = 100}); }, .moves = 300});
}

}  // namespace
