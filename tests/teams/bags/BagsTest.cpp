#include <gtest/gtest.h>

#include <set>

#include "Monkey.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/UserSettings.h"
#include "standin/Matches.h"
#include "teams/TeamWorld.h"
#include "teams/bags/Api.h"
#include "teams/bags/TeamMission.h"

namespace {

struct Bags : testing::Test, TeamWorld {
  void openScreen() {
    ASSERT_TRUE(refresh());
    openTeamBags();
    step(20);
  }

  void win(const standin::Player& player, int league = leagueId::amateur) {
    server.matches().ended.emit(
        {.plan = {.players = {player.id, server.player("bob").id}, .league = league, .ranked = true}, .scores = {5, 0}, .winner = 0});
  }
  void everybodyWins(int league = leagueId::amateur) {
    for (const standin::Player* member : clubs.members(*clubs.of(server.player("ada")))) win(*member, league);
  }
  bool collects(BagTypeNew bag) {
    std::optional<bool> collected;
    teams.collectBagReward(app, bag, [&](bool ok) { collected = ok; });
    return comes([&] { return collected.has_value(); }) && *collected;
  }
};

TEST(TeamMission, EachNumberHasItsTextAndPlace) {
  using enum TeamMission::Place;
  engine::TestApp t;
  struct Case {
    int id;
    TeamMission expected;
  };
  for (const auto& [id, expected] :
       {Case{14, {"Win 1500 matches in Arena room", specialRooms, 6}}, Case{43, {"Get 1500 points in Champions room", rooms, 11}},
        Case{54, {"Win 1500 matches in Random Item room with at least 5 score difference", specialRooms, 10}},
        Case{7, {"Score 1500 goals in Special Rooms", specialRooms, 0}}, Case{13, {"Play 1500 matches in total", rooms}},
        Case{35, {"Play 1.500 matches with your teammates", teammates}}}) {
    const TeamMission mission = TeamMission::of(id, 1500);
    EXPECT_EQ(mission.text, expected.text);
    EXPECT_EQ(mission.place, expected.place) << id;
    EXPECT_EQ(mission.league, expected.league) << id;
  }
  std::set<int> unknown;
  for (int id = -1; id <= 63; ++id)
    if (TeamMission::of(id, 1).place == nowhere) unknown.insert(id);
  EXPECT_EQ(unknown, (std::set{-1, 0, 3, 27, 32, 44, 45, 63}));
}

TEST_F(Bags, FillByTheTeamsMatchesAndAreCollectedOnce) {
  win(server.player("ada"));
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_TRUE(findText("Play 12 matches in total"));
  EXPECT_TRUE(findText("1/12"));
  EXPECT_FALSE(collects(BagTypeNew::bronze));
  tap("close");

  everybodyWins();
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_TRUE(findText("Win 20 matches in total"));
  const int gold = server.player("ada").money().gold;
  EXPECT_TRUE(collects(BagTypeNew::bronze));
  EXPECT_FALSE(collects(BagTypeNew::bronze));
  EXPECT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() == gold + 1500; }));

  tap("Bronze Bag");
  EXPECT_TRUE(findText("Play 12 matches in total") && find("bagFull"));
  tap("close");
  tap("Gold Bag");
  EXPECT_TRUE(findText("Complete the previous bag") && !find("bagFull"));
  tap("close");
  tap("close");
  EXPECT_EQ(popups(), 0u);

  for (int round = 0; round < 3; ++round) everybodyWins(leagueId::randomItem);
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_TRUE(findText("Bags are completed!"));
  EXPECT_FALSE(findText("Play Mission"));
  endAccount();
  EXPECT_EQ(seenMissionText(BagTypeNew::bronze).get(), "");
}

TEST_F(Bags, AMissionLeadsToItsRoomUntilThePlayerHasDoneHisShare) {
  for (int round = 0; round < 3; ++round) everybodyWins();
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("Play Mission");
  ASSERT_TRUE(comes([] { return delegate()->pageState == pages::Menu && !delegate()->pageSwitching; }));
  EXPECT_TRUE(comes([&] {
    const Node* card = findText("A new random item");
    return card && std::abs(card->parent()->toScreen(card->box().center()).x - .5_w) < .1_w;
  }));

  for (int round = 0; round < 3; ++round) win(server.player("ada"), leagueId::randomItem);
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("Play Mission");
  EXPECT_TRUE(findText("cannot make any more contributions"));
  EXPECT_TRUE(findText("15/60"));
}

TEST_F(Bags, TheMissionWithTeammatesLeadsToAnInvitationOverTheWall) {
  constexpr int withTeammates = 35;
  const Body bag{{"timeLeftNextWeek", 900},   {"timeLeftDeadline", 600}, {"bagmax", 8}, {"userstep", 0}, {"usermax", 2}, {"bagtype", 1},
                 {"missionId", withTeammates}};
  clubs.ownTeamAsked.connect(app, [bag](auto&, auto&, standin::World::Members& all) { all.insert_or_assign("multibag", bag); });
  ASSERT_TRUE(refresh());
  teams.openTeamPopup();
  ASSERT_TRUE(reachesWall());
  tap("teamBags");
  EXPECT_TRUE(findText("Play 8 matches with your teammates"));
  tap("Play Mission");
  EXPECT_TRUE(sees("Request Match"));
}

TEST_F(Bags, ShowNoMissionOfAnotherWeek) {
  int week = 0;
  clubs.ownTeamAsked.connect(app, [&](auto&, auto&, standin::World::Members& all) {
    all.insert_or_assign("multibag", Body{{"timeLeftNextWeek", 90000 + 7 * 86400 * week}, {"timeLeftDeadline", 600}, {"bagtype", 2}});
  });
  ASSERT_NO_FATAL_FAILURE(openScreen());
  seenMissionText(BagTypeNew::bronze) = "Find the ball";
  for (; week < 2; ++week) {
    ASSERT_NO_FATAL_FAILURE(openScreen());
    tap("Bronze Bag");
    EXPECT_EQ(bool(findText("Find the ball")), week == 0);
    tap("close");
  }
}

TEST_F(Bags, APageChangeBringsNoOverviewBack) {
  ASSERT_NO_FATAL_FAILURE(openScreen());
  tap("Silver Bag");
  ASSERT_TRUE(findText("Possible Rewards"));
  Play::open("Menu");
  step(20);
  EXPECT_FALSE(findText("Team Bags"));
}

TEST_F(Bags, StayShutAtTheWeekendAndForSmallTeams) {
  server.world.shiftToWeekend();
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_TRUE(findText("during weekdays") && findText("Remaining Time"));
  tap("close");
  teams.clanBagOpenUserCount = 13;
  ASSERT_NO_FATAL_FAILURE(openScreen());
  EXPECT_TRUE(findText("at least 13 players") && !findText("Remaining Time"));
}

TEST_F(Bags, SurviveTheMonkey) {
  ASSERT_TRUE(refresh());
  letMonkeyLoose(*this, {.server = &server, .open = [] { openTeamBags(); }});
}

}  // namespace
