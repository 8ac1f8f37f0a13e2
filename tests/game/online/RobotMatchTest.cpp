#include "OnlinePlay.h"
#include "game/bot/OfflineAI.h"
#include "game/ending/MatchCredits.h"
#include "game/ending/RobotReportPost.h"
#include "game/hud/MenuInGameUseItem.h"
#include "progress/missions/MissionService.h"

namespace {

struct RobotMatch : OnlinePlay {
  RobotMatch() : OnlinePlay({.pictures = false}) {}
  void endAt(int mine, int robots) {
    game().local.setScores(mine, robots);
    game().local.endMatch();
  }
};

TEST_F(RobotMatch, IsReportedOnceAndLooksLikeAnyOther) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  EXPECT_EQ(Json::parse(storedReport()).number("score2"), 3);
  pass(40);
  EXPECT_TRUE(context().matchStarted) << "the search goes on";
  endAt(2, 1);
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_EQ(record().fansStat.delta, 12);
  EXPECT_EQ(server.latest(command::matchResult).text("type"), "TimeUp");
  EXPECT_EQ(storedReport(), "");

  result().rematchCallback();
  dismiss("Opponent rejected");
  delegate()->forceFakePlayer = true;
  result().nextMatchCallback();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_EQ(context().lastScore1, 0);
  endAt(0, 0);
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(server.player().lastMatches, "21");
}

TEST_F(RobotMatch, AWinWhoseReportGetsLostIsShownAndSentAgain) {
  ASSERT_NO_FATAL_FAILURE(runBooster("x2_gold", Booster::doubleGold));
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.mute(command::matchResult);
  endAt(4, 0);
  ASSERT_TRUE(resultComes(30));
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_TRUE(record().doubleGoldOn);
  EXPECT_FALSE(record().doubleFansOn || record().doublePointsOn);
  EXPECT_EQ(Json::parse(storedReport()).number("won"), 1);

  server.mute(command::matchResult, false);
  sleep(120);
  result().nextMatchCallback();
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_EQ(server.player().lastMatches, "2");
  EXPECT_TRUE(findText("Finding An Opponent"));
}

TEST_F(RobotMatch, AWinThatABusyServerDoesNotBookIsReportedAgainFromHome) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.refuse(command::matchResult, "Server is busy");
  endAt(4, 0);
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Won);
  EXPECT_EQ(Json::parse(storedReport()).number("won"), 1);

  server.answer(command::matchResult, {});
  open("Modes");
  ASSERT_TRUE(comes([] { return storedReport().empty(); }, 10)) << "no late answer is waited for";
  EXPECT_EQ(server.player().lastMatches, "2");
}

TEST_F(RobotMatch, AnUnansweredReportOutlastsTheNextMatch) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.mute(command::matchResult);
  endAt(4, 0);
  ASSERT_TRUE(resultComes(30));

  delegate()->forceFakePlayer = true;
  result().nextMatchCallback();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  server.mute(command::matchResult, false);
  endAt(1, 1);
  ASSERT_TRUE(resultComes(30));
  EXPECT_EQ(record().ownResult.goals, 1);
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_EQ(server.player().lastMatches, "12");
}

// Plays a match against a robot whose report the server doesn't answer, and then one against Bob.
void playBobWithAReportUnanswered(OnlinePlay& t, int own, int robots) {
  ASSERT_NO_FATAL_FAILURE(t.playRobot());
  t.server.mute(command::matchResult);
  t.game().local.setScores(own, robots);
  t.game().local.endMatch();
  ASSERT_TRUE(t.resultComes(30));

  t.result().nextMatchCallback();
  ASSERT_NO_FATAL_FAILURE(t.pairWithBob());
  ASSERT_NO_FATAL_FAILURE(t.bobJoins());
  ASSERT_NO_FATAL_FAILURE(t.kickOff());
}

TEST_P(OnEitherLine, TheLateAnswerToARobotMatchEndsNoOther) {
  ASSERT_NO_FATAL_FAILURE(playBobWithAReportUnanswered(*this, 0, 3));
  server.push(command::matchResult, R"({"type":"TimeUp","won":2,"p1Score":0,"p2Score":3})", {.line = standin::Line::Lobby});
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_FALSE(context().matchOver);
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().outcome, GameEndOutcome::Draw);
}

TEST_P(OnEitherLine, ALateAnswerThatTheServerIsBusyEndsNoMatchAndDropsNoWin) {
  ASSERT_NO_FATAL_FAILURE(playBobWithAReportUnanswered(*this, 3, 0));
  server.push(command::matchResult, R"({"status":"error","error":"Server is busy"})", {.line = standin::Line::Lobby});
  pass(1);
  EXPECT_FALSE(context().matchOver);
  EXPECT_EQ(Json::parse(storedReport()).number("won"), 1);

  server.mute(command::matchResult, false);
  open("Modes");
  EXPECT_TRUE(comes([] { return storedReport().empty(); }, 10));
}

TEST_F(RobotMatch, ADefeatThatIsReportedFromHomeShowsThere) {
  server.player().supporters = 700;
  ASSERT_NO_FATAL_FAILURE(playRobot());
  logIn(server);  // as after a lost line
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_EQ(server.player().lastMatches, "0");
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getSupporters() == server.player().supporters; }, 3));
}

TEST_F(RobotMatch, ALateAnswerClearsItsReportOnAnyPage) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.mute(command::matchResult);
  endAt(4, 0);
  ASSERT_TRUE(resultComes(30));
  open("Modes");
  RobotReportPost::get().sendAgain();

  server.push(command::matchResult, R"({"type":"TimeUp","won":1,"p1Score":4,"p2Score":0})");
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_EQ(server.times(command::matchResult), 1);
}

TEST_F(RobotMatch, WhatAnEarlierOneLeftIsSentFirstAndItsSlowAnswerEndsNoOtherMatch) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  background();
  sleep(16);
  foreground();
  dismiss("Connection to Match Server was lost");

  server.delay(command::matchResult, 10);
  ASSERT_NO_FATAL_FAILURE(playRobot());
  EXPECT_EQ(server.player().lastMatches, "0");
  pass(5);
  EXPECT_FALSE(context().matchOver);
  EXPECT_NE(storedReport(), "") << "the defeat of whoever quits this one";
}

TEST_F(RobotMatch, AReportThatIsOnlySlowCountsOnce) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.delay(command::matchResult, 10);
  game().exit.exitAction();
  dismiss("you will lose points", "Yes");
  ASSERT_TRUE(arrivesOn(pages::Menu));
  ASSERT_NO_FATAL_FAILURE(playRobot());
  EXPECT_EQ(server.player().lastMatches, "0");
}

TEST_F(RobotMatch, AWarningOfASlowLineGivesWayToAMatchFoundMeanwhile) {
  for (int i = 0; i < 6; ++i) delegate()->newGlobalLantency(200);
  ASSERT_NO_FATAL_FAILURE(launch({.roomType = leagueId::legend}));
  ASSERT_TRUE(sees("Your connection quality"));
  const standin::Match& made = server.matches().make({.players = {server.player().id, server.player("bob").id}});
  server.push(command::matchServerAssigned, server.matches().whereIs(made).text());
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  EXPECT_FALSE(findText("Your connection quality"));
}

TEST_F(RobotMatch, TheCountersOfThisDeviceKnowWhoHasWonAgainstWhom) {
  auto counter = [](const char* name) { return Stored<int>(Of::Account, name, 0, Key::Scrambled); };
  const Stored<int> cleanSheets(Of::Account, "nogoalsgivenseries");
  UserSettings::getInstance()->setSupporters(100);
  counter("consecutiveLostCount").set(4);
  counter("countToShowFirstBundle").set(2);
  robotWinsInARow().set(2);
  creditCounters({.won = 2, .score = {0, 1}}, 1, true);
  EXPECT_EQ(robotsToBeat().get(), 0) << "for who is no beginner any more";
  EXPECT_EQ(robotWinsInARow().get(), 2);
  creditCounters({.won = 2, .score = {0, 1}}, 2, false);
  EXPECT_EQ(robotWinsInARow().get(), 0);
  EXPECT_EQ(cleanSheets.get(), 1);
  EXPECT_EQ(counter("winCountForShowRate").get(), 1);
  EXPECT_EQ(counter("countToShowFirstBundle").get(), 0);
}

TEST_F(RobotMatch, NoToTheWarningOfASlowLineLeadsBack) {
  for (int i = 0; i < 6; ++i) delegate()->newGlobalLantency(200);
  ASSERT_NO_FATAL_FAILURE(launch({.roomType = leagueId::fantastic}));
  dismiss("Your connection quality", "No");
  EXPECT_TRUE(arrivesOn(pages::Menu));
}

TEST_F(RobotMatch, ABeginnersFifthDefeatBringsRobotsAndAnEmptyPurseNoNextMatch) {
  Stored<int> losses("consecutiveLostCount", 0, Key::Scrambled);
  losses = 4;
  server.player().supporters = 99;
  server.player().startWith({.gold = 150});
  server.matches().leagues[leagueId::star] = {.entry = {.gold = 100}, .prize = {.gold = 200}};
  delegate()->forceFakePlayer = true;
  ASSERT_NO_FATAL_FAILURE(launch({.stakeMatch = true, .roomType = leagueId::star, .prize = 200, .entryPrice = 100}));
  ASSERT_NO_FATAL_FAILURE(kickOff());
  endAt(0, 1);
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(losses.get(), 0);
  EXPECT_EQ(robotsToBeat().get(), 3);

  result().nextMatchCallback();
  EXPECT_TRUE(sees("enough gold to play in this room"));
  EXPECT_FALSE(game().search.popupSearchMatch);

  ASSERT_NO_FATAL_FAILURE(runBooster("combined_ticket", Booster::combinedTicket));
  result().nextMatchCallback();
  EXPECT_TRUE(sees("Finding An Opponent"));
}

TEST_F(RobotMatch, IsWonWithoutPowersOnlyByWhoHasUsedNone) {
  for (bool used : {true, false}) {
    ASSERT_NO_FATAL_FAILURE(playRobot());
    MenuInGameUseItem& powers = *game().stage.useItemMenu;
    powers.setSelected(used ? std::vector<std::string>{"playerup"} : std::vector<std::string>{});
    powers.reset();
    powers.useItem(0);
    powers.displayDiamondItems(true, 1);  // offers powers for diamonds, of which none is bought
    MissionCounter& missions = MissionService::get().today;
    DailyMission mission{.type = DailyMissionEventType::WinSeasonWithoutPowers};
    mission.target = mission.goal = 9;
    missions.begin({mission});
    endAt(1, 0);
    ASSERT_TRUE(resultComes());
    EXPECT_EQ(missions.missions.at(0).progress, used ? 0 : 1);
    open("Modes");
  }
}

TEST_F(RobotMatch, LeavingLosesByThreeAtLeast) {
  for (auto [mine, robots, reported] : {std::array{1, 3, 3}, std::array{0, 4, 4}}) {
    ASSERT_NO_FATAL_FAILURE(playRobot());
    game().local.setScores(mine, robots);
    game().exit.exitAction();
    ASSERT_TRUE(sees("you will lose points"));
    step(10);
    game().local.secondsLeft = .1f;  // so that the final whistle comes while the page is leaving
    TestApp::tap(findText("Yes"));
    ASSERT_TRUE(arrivesOn(pages::Menu));
    EXPECT_EQ(server.latest(command::matchResult).number("score1"), 0);
    EXPECT_EQ(server.latest(command::matchResult).number("score2"), reported);
    EXPECT_EQ(storedReport(), "");
  }
  EXPECT_EQ(server.player().lastMatches, "00");
}

TEST_F(RobotMatch, LeavingWhileTheResultIsOnItsWayKeepsTheResult) {
  ASSERT_NO_FATAL_FAILURE(playRobot());
  server.delay(command::matchResult, 1);
  endAt(1, 0);
  ASSERT_TRUE(comes([&] { return server.times(command::matchResult); }));
  game().exit.exitAction();
  ASSERT_TRUE(arrivesOn(pages::Menu));
  ASSERT_TRUE(comes([] { return storedReport().empty(); }));
  EXPECT_EQ(server.player().lastMatches, "2");
}

TEST_F(RobotMatch, IsChosenForSlowLinesAndNewPlayersOnceIfForcedButNeverForTeams) {
  struct Case {
    int league, latency, robotsToBeat;
    bool warns, robot, forced = false;
  };
  for (const Case c :
       {Case{leagueId::amateur, 150, 0, false, false}, Case{leagueId::amateur, 151, 0, false, true},
        Case{leagueId::legend, 20, 3, false, true}, Case{leagueId::legend, 200, 0, true, true}, Case{leagueId::team, 200, 3, true, false},
        Case{leagueId::amateur, 20, 0, false, true, true}, Case{leagueId::amateur, 20, 0, false, false}}) {
    SCOPED_TRACE(testing::Message() << c.league << " at " << c.latency);
    delegate()->resetGlobalLatency();
    for (int i = 0; i < 6; ++i) delegate()->newGlobalLantency(c.latency);
    robotsToBeat() = c.robotsToBeat;
    delegate()->forceFakePlayer |= c.forced;
    ASSERT_NO_FATAL_FAILURE(launch({.roomType = c.league}));
    if (c.warns) dismiss("Your connection quality", "Yes");
    ASSERT_TRUE(comes([&] { return server.latest(command::search).flag("active"); }));
    EXPECT_EQ(server.latest(command::search).flag("offlineMode"), c.robot);
    game().exit.exitAction();
    ASSERT_TRUE(comes([&] { return !server.latest(command::search).flag("active") && !delegate()->pageSwitching; }));
  }
}

}  // namespace
