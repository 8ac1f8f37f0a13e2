#include "OnlinePlay.h"
#include "progress/missions/MissionService.h"
#include "teams/chat/Commands.h"

namespace {

using Mission = DailyMissionEventType;

// Gives the player missions that are too long to be completed, so that each shows what a match has added to it.
struct MatchCredits : OnlinePlay {
  struct Count {
    Mission type;
    std::string text;
    int amount;
  };
  void watch(std::vector<Count> expected) {
    bool fetched = false;
    DailyMissionManager::getInstance()->fetchMissionData([&] { fetched = true; }, true);
    ASSERT_TRUE(comes([&] { return fetched; }));
    expected_ = std::move(expected);
  }
  void finishAndCompare() {
    auto& missions = MissionService::get().today.missions;
    missions.clear();
    for (const Count& count : expected_) missions.push_back({.type = count.type, .target = 1000, .paramText = count.text});
    runOutHostedClock();
    ASSERT_TRUE(comes([] { return !Game::current() || (context().matchOver && !context().endShown); }));
    for (size_t i = 0; i < expected_.size(); ++i) EXPECT_EQ(missions[i].progress, expected_[i].amount) << "mission " << i;
  }
  std::vector<Count> expected_;
};

TEST_F(MatchCredits, OfAWinInARoom) {
  ASSERT_NO_FATAL_FAILURE(watch({{Mission::WinSeasonWithoutConceding, "Season", 1},
                                 {Mission::WinSeasonWithoutPowers, "", 1},
                                 {Mission::WinSeasonInTeam, "", 0},
                                 {Mission::WinSeasonByGoalDifference, "Season", 2},
                                 {Mission::WinSeasonMatches, "Season", 1},
                                 {Mission::GetSeasonPoints, "", 3},
                                 {Mission::WinRoomMatches, "Star", 1},
                                 {Mission::GetFans, "", 12},
                                 {Mission::PlayFriendlyMatches, "", 0}}));
  server.matches().goldPerGoal = 5;
  ASSERT_NO_FATAL_FAILURE(playBob({.roomType = leagueId::star}));
  for (int side : {1, 1}) ASSERT_NO_FATAL_FAILURE(hostedGoalFor(side));
  finishAndCompare();
  EXPECT_EQ(record().extraGold, 10);
  EXPECT_EQ(record().goldStat.delta, 100) << "the goals are paid beside it";
}

TEST_F(MatchCredits, OfAWinOnTheRight) {
  ASSERT_NO_FATAL_FAILURE(watch({{Mission::WinSeasonWithoutConceding, "Season", 1}}));
  bob.ask(command::search, {{"id", "game"}, {"active", true}, {"leagueID", 0}});
  ASSERT_NO_FATAL_FAILURE(launch());
  ASSERT_TRUE(comes([&] { return server.matches().of(server.player("bob")); }));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  ASSERT_EQ(context().mySide, 2);
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  finishAndCompare();
}

TEST_F(MatchCredits, OfADraw) {
  ASSERT_NO_FATAL_FAILURE(
      watch({{Mission::TieSeasonMatches, "Season", 1}, {Mission::GetSeasonPoints, "", 1}, {Mission::WinRoomMatches, "Amateur", 0}}));
  ASSERT_NO_FATAL_FAILURE(playBob());
  finishAndCompare();
}

TEST_F(MatchCredits, OfAMatchFromTheTeamsWall) {
  ASSERT_NO_FATAL_FAILURE(watch({{Mission::PlayTeammateMatches, "", 1},
                                 {Mission::PlayFriendlyMatches, "", 1},
                                 {Mission::PlayTimedFriendlyMatch, "70", 60},
                                 {Mission::PlayFriendlyMatchesInMode, "Chaos", 1},
                                 {Mission::TieSeasonMatches, "Season", 0}}));
  server.matches().rules->goalArea = .7f;
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.teamWallMatch = true;
  setup.params["params_leagueID"] = "9";
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  finishAndCompare();
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(server.times(command::writeOnWallByLobby), 1) << "of a draw the left player tells";
}

TEST_F(OnlinePlay, WhoHasLostAMatchFromTheTeamsWallLeavesItToTheOtherToTell) {
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.teamWallMatch = true;
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  runOutHostedClock();
  ASSERT_TRUE(arrivesOn(pages::Modes));
  EXPECT_EQ(server.times(command::writeOnWallByLobby), 0);
}

TEST_F(OnlinePlay, APrizeInDiamondsIsCountedInDiamonds) {
  server.player().startWith({.gold = 500, .diamonds = 30});
  server.matches().leagues[leagueId::bomb] = {.entry = {.diamonds = 10}, .prize = {.diamonds = 20}};
  ASSERT_NO_FATAL_FAILURE(playBob(
      {.stakeMatch = true, .prizeInDiamonds = true, .entryInDiamonds = true, .roomType = leagueId::bomb, .prize = 20, .entryPrice = 10}));
  EXPECT_EQ(server.latest(Session::JoinMatch).number("params.leagueID"), leagueId::bomb);
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  ASSERT_TRUE(comes([&] { return server.latest(command::profile).has("id"); }));
  pass(1);
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(record().goldStat.base, 20);
  EXPECT_EQ(record().goldStat.delta, 20);
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 40);

  UserSettings::getInstance()->setDiamond(9);
  bob.ask(command::rematchAsk);
  pass(2);
  EXPECT_FALSE(findText("Opponent wants to re-match")) << "which he could not pay";
}

TEST_F(OnlinePlay, ARoomsMatchLeadsBackToTheLobbyByItself) {
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.playerRoomMatch = true;
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_FALSE(record().nextMatchVisible) << "the next one begins in the room";
  EXPECT_TRUE(arrivesOn(pages::Menu));
}

}  // namespace
