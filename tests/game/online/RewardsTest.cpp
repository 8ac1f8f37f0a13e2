#include "OnlinePlay.h"

namespace {

TEST_F(OnlinePlay, APrizeInDiamondsIsCountedInDiamonds) {
  server.player().startWith({.gold = 500, .diamonds = 30});
  server.matches().leagues[leagueId::bomb] = {.entry = {.diamonds = 10}, .prize = {.diamonds = 20}};
  ASSERT_NO_FATAL_FAILURE(playBob(
      {.stakeMatch = true, .prizeInDiamonds = true, .entryInDiamonds = true, .roomType = leagueId::bomb, .prize = 20, .entryPrice = 10}));
  EXPECT_EQ(server.latest(Session::JoinMatch).number("params.leagueID"), leagueId::bomb);
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
  ASSERT_TRUE(t.comes([&] { return server.latest(command::profile).has("id"); }));
  t.comes([] { return false; }, 1);
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_EQ(result().goldStat.base, 20);
  EXPECT_EQ(result().goldStat.delta, 20);
  EXPECT_EQ(UserSettings::getInstance()->getDiamond(), 40);
}

TEST_F(OnlinePlay, ARoomsMatchLeadsBackToTheLobbyByItself) {
  MatchSetup setup = privateSetup(server.matches().make({.players = {server.player().id, server.player("bob").id}}));
  setup.playerRoomMatch = true;
  ASSERT_NO_FATAL_FAILURE(launch(setup));
  bobJoins();
  ASSERT_NO_FATAL_FAILURE(kickOff());
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  EXPECT_TRUE(arrivesOn(pages::Menu));
}

}  // namespace
