#include <set>

#include "Monkey.h"
#include "PlayedMatch.h"
#include "Restarts.h"
#include "progress/Winner.h"
#include "progress/missions/Commands.h"
#include "progress/missions/MissionDraw.h"
#include "progress/missions/MissionService.h"

namespace {

using Goal = DailyMissionEventType;

DailyMission missionOf(Goal type, int experience, int fans = 0) {
  const auto table = missionTable(fans);
  return MissionDraw{.totalMissionsCount = experience}.scaled(*std::ranges::find(table, type, &DailyMission::type));
}

std::vector<DailyMission>& todaysMissions() { return MissionService::get().today.missions; }

void completeAll() {
  for (const DailyMission& mission : std::vector(todaysMissions()))
    DailyMissionManager::getInstance()->handleEvent(mission.type, std::max(1, mission.target), mission.paramText);
}

// Gives the player these missions, as if drawn on another day: what each asks for, and how often.
void assign(FakeServer& server, const std::string& player, const std::vector<std::pair<Goal, int>>& drawn) {
  std::vector<Body> missions;
  for (const auto& [type, target] : drawn) missions.push_back({{"id", type}, {"param1", target}, {"param2", ""}, {"reward", 100}});
  server.as(player).ask(command::assignMissions, {{"missions", missions}});
}

void drawMissions(Winner& t) {
  openMissions();
  ASSERT_TRUE(t.sees("Remaining Time"));
  t.tap("close");
}

TEST(MissionDraw, ScalesWithExperience) {
  Play t;
  const struct {
    Goal type;
    int experience, fans, target, reward;
    const char* text;
  } cases[] = {{Goal::WinSeasonMatches, 30, 0, 11, 20000, "Win 11 matches in Season"},
               {Goal::WinSeasonByGoalDifference, 0, 0, 2, 10000, "Win 1 match in Season with 2 score difference"},
               {Goal::GetFans, 45, 5000, 1200, 40000, "Get 1.200 fans"},
               {Goal::GetFans, 31, 0, 260, 30500, "Get 260 fans"},
               {Goal::PlayTeammateMatches, 10, 0, 2, 7000, "Play 2 matches with your teammates"},
               {Goal::WinRoomMatches, 59, 0, 9, 49250, "Win 9 matches in Fantastic room"},
               {Goal::WinRoomMatches, 75, 0, 10, 50000, "Win 10 matches in Legend room"}};
  for (const auto& c : cases) {
    const DailyMission mission = missionOf(c.type, c.experience, c.fans);
    EXPECT_EQ(mission.text, c.text);
    EXPECT_EQ(mission.target, c.target) << c.text;
    EXPECT_EQ(mission.reward, c.reward) << c.text;
  }
}

TEST(MissionDraw, TurkishPutsTheNameFirst) {
  Play t(nullptr, {.language = "tr"});
  EXPECT_EQ(missionOf(Goal::WinSeasonMatches, 30).text, "Sezon odalarında 11 maç kazan");
}

TEST(MissionDraw, GivesThreeFreshOnesThatCanBeDone) {
  Play t;
  const auto table = missionTable(0);
  for (int round = 0; round < 1300; ++round) {
    const MissionDraw draw{.totalMissionsCount = round % 65, .previousTypes = {1, 2, 4}, .secondsLeft = 9000, .lastCupCompleted = true};
    std::set<int> types;
    for (const DailyMission& mission : draw.from(table)) {
      types.insert(int(mission.type));
      ASSERT_FALSE(mission.withdrawn);
      ASSERT_TRUE(draw.totalMissionsCount >= 5 || mission.tier < 3);
      ASSERT_EQ(mission.text.find("%s"), std::string::npos);
    }
    ASSERT_EQ(types.size(), 3u);
    for (int excluded : {1, 2, 3, 4}) ASSERT_FALSE(types.contains(excluded));
  }
}

TEST(MissionCounter, CountsWhatMatchesAndRemembersItForTheSameMissionsOnly) {
  Play t;
  const std::vector missions{missionOf(Goal::WinSeasonByGoalDifference, 8), missionOf(Goal::GetSeasonPoints, 0),
                             missionOf(Goal::WinRoomMatches, 0)};
  MissionCounter counter;
  counter.begin(missions);
  for (int difference : {2, 4, 1}) EXPECT_FALSE(counter.count(Goal::WinSeasonByGoalDifference, difference, "Season"));
  EXPECT_TRUE(counter.count(Goal::WinSeasonByGoalDifference, 3, "Season"));
  EXPECT_FALSE(counter.count(Goal::WinSeasonByGoalDifference, 3, "Season"));
  EXPECT_FALSE(counter.count(Goal::WinRoomMatches, 9, "Legend"));
  EXPECT_FALSE(counter.count(Goal::GetSeasonPoints, 11, ""));

  counter.resume(missions);
  EXPECT_TRUE(counter.missions[0].completed);
  EXPECT_TRUE(counter.count(Goal::GetSeasonPoints, 3, ""));
  EXPECT_EQ(counter.missions[1].progress, 12);

  counter.resume({missions[0], missionOf(Goal::ScoreGoals, 0), missions[2]});
  for (const DailyMission& mission : counter.missions) EXPECT_EQ(mission.progress, 0);
}

TEST(Missions, AreDrawnCompletedAndPaidOnceAndTheNextPeriodStartsAnew) {
  Winner t;
  auto& manager = *DailyMissionManager::getInstance();
  EXPECT_EQ(manager.notificationCount(), 3);
  drawMissions(t);
  EXPECT_EQ(manager.notificationCount(), 0);
  completeAll();
  t.step(20);
  EXPECT_TRUE(t.find("missionBanner"));
  t.keepPicture("banner");
  EXPECT_EQ(manager.notificationCount(), 3);
  t.step(12 * 60);

  standin::Money expected = t.money();
  for (const DailyMission& mission : todaysMissions()) expected.gold += mission.reward;
  expected.diamonds += 5;
  openMissions();
  t.tap("missionGold");
  t.tap("missionGold");
  t.step(65);
  t.keepPicture("missions-claim");
  t.step(240);  // no tap counts while the gold flies
  t.tap("missionDiamonds");
  ASSERT_TRUE(t.sees("Next Missions"));
  t.step(60);
  t.keepPicture("missions-waiting");
  EXPECT_EQ(t.server.times(command::collectMissionReward), 4);
  EXPECT_EQ(t.money(), expected);
  EXPECT_TRUE(t.agreesWithServer());

  t.skip(86400 + 10);
  ASSERT_TRUE(t.sees("Remaining Time"));
  EXPECT_EQ(t.server.times(command::assignMissions), 2);
  for (const DailyMission& mission : todaysMissions()) EXPECT_EQ(mission.progress, 0);
  manager.handleEvent(todaysMissions()[1].type, todaysMissions()[1].target, todaysMissions()[1].paramText);
  t.step(12 * 60);
  openMissions();
  t.step(90);
  t.keepPicture("missions");
}

TEST(Missions, OneTapCollectsAllAndCompletesTheEvent) {
  Winner t;
  t.announce({.type = "completeMissions", .reward = {"gold", 777}});
  drawMissions(t);
  completeAll();
  standin::Money expected = t.money();
  for (const DailyMission& mission : todaysMissions()) expected.gold += mission.reward;
  openMissions();
  ASSERT_TRUE(t.sees("missionDiamonds"));
  t.step(40);  // no tap counts before the rows stand
  t.tap("missionDiamonds");
  ASSERT_TRUE(t.sees("777"));
  t.tap("getReward");
  EXPECT_TRUE(t.sees("Next Missions")) << "only now";
  EXPECT_EQ(t.money(), (standin::Money{expected.gold + 777, expected.diamonds + 5}));
}

TEST(Missions, ThatCompleteAnEventAreClaimedOnOnlyOnceItsRewardIsTaken) {
  Winner t;
  t.announce({.type = "completeMissions", .reward = {"gold", 777}});
  t.events().advance(t.server.player(), "completeMissions");
  drawMissions(t);
  completeAll();
  openMissions();
  ASSERT_TRUE(t.sees("missionDiamonds"));
  t.step(40);
  t.tap("missionDiamonds");
  ASSERT_TRUE(t.sees("777"));
  t.step(10 * 60);
  EXPECT_EQ(t.server.times(command::collectMissionReward), 1);
  t.tap("getReward");
  EXPECT_TRUE(t.sees("Next Missions"));
  EXPECT_EQ(t.server.times(command::collectMissionReward), 4);
}

TEST(Missions, WhatIsEarnedCanBeTakenWhenTheTimeIsOver) {
  Winner t;
  drawMissions(t);
  completeAll();
  openMissions();
  ASSERT_TRUE(t.sees("missionGold"));
  t.sleep(MissionService::get().remainingTimeToFinish() + 10);
  t.pass(3);
  t.tap("missionGold");
  EXPECT_TRUE(t.hears(command::collectMissionReward));
  t.pass(5);
  t.tap("close");

  EXPECT_EQ(DailyMissionManager::getInstance()->notificationCount(), 2);
  openMissions();
  ASSERT_TRUE(t.sees("missionDiamonds"));
  t.step(40);
  t.tap("missionDiamonds");
  ASSERT_TRUE(t.sees("Next Missions"));
  EXPECT_EQ(t.server.times(command::collectMissionReward), 4);
}

TEST(Missions, ABoardThatIsOpenWhenTheNextDayBeginsShowsItsMissions) {
  Winner t;
  drawMissions(t);
  int days = 1;
  for (const bool collecting : {false, true}) {
    completeAll();
    openMissions();
    ASSERT_TRUE(t.sees("missionDiamonds"));
    t.step(40);
    if (collecting) t.tap("missionDiamonds");
    t.step(20);
    t.sleep(MissionService::get().remainingTimeForNextMissions() + 1);
    EXPECT_TRUE(t.hears(command::assignMissions, ++days));
    EXPECT_TRUE(t.sees("Remaining Time"));
    EXPECT_EQ(DailyMissionManager::getInstance()->notificationCount(), 0);
    EXPECT_EQ(t.server.times(command::collectMissionReward), int(collecting));
  }
}

TEST(Missions, TheNextDaysAreToldToWhoStaysLoggedIn) {
  Winner t;
  drawMissions(t);
  t.sleep(MissionService::get().remainingTimeForNextMissions() + 1);
  t.open("Modes");
  EXPECT_TRUE(t.comes([] { return DailyMissionManager::getInstance()->notificationCount() == 3; }));
}

TEST(Missions, NothingCountsWhenTheTimeIsOver) {
  Winner t;
  drawMissions(t);
  t.skip(MissionService::get().remainingTimeToFinish());
  completeAll();
  EXPECT_FALSE(DailyMissionManager::getInstance()->isNewMissionAchived());
}

TEST(Missions, CountTheGoalsOfAMatch) {
  FakeServer server;
  assign(server, "ada", {{Goal::ScoreGoals, 1}, {Goal::GetFans, 9}, {Goal::AddFriends, 9}});
  PlayedMatch t({}, &server);
  t.begin();
  t.scoreGoal();
  EXPECT_TRUE(t.until([&] { return t.findText("Score 1 goal"); }));
  EXPECT_TRUE(DailyMissionManager::getInstance()->isNewMissionAchived());
}

TEST(Missions, CountTheCupMatchesWonOfflineForThatPlayerAlone) {
  FakeServer server;
  for (const char* player : {"ada", "bob"})
    assign(server, player, {{Goal::AddFriends, 9}, {Goal::WinOfflineMatches, 2}, {Goal::GetFans, 9}});
  PlayedMatch t({}, &server);
  t.playOffline();
  t.begin();
  t.scoreGoal();
  t.match().local.secondsLeft = .1f;
  ASSERT_TRUE(t.until([&] { return t.match().context.matchOver; }));
  t.logIn(server);
  EXPECT_EQ(todaysMissions().at(1).progress, 1);

  GameManager::loggedOut();
  ASSERT_TRUE(t.comes([] { return delegate()->pageState == pages::Splash && !delegate()->pageSwitching; }));
  t.open("Register");
  t.logIn(server, "bob");
  EXPECT_EQ(todaysMissions().at(1).progress, 0);
}

TEST(Missions, AClaimedOneIsNotPaidAgain) {
  const Restarts device;
  const auto claim = [](Play& t) {
    openMissions();
    ASSERT_TRUE(t.comes([&] { return t.find("missionGold"); }));
    t.tap("missionGold");
    t.tap("close");
    t.step(60);
  };
  device.run([&] {
    FakeServer server(device.address);
    assign(server, "ada", {{Goal::AddFriends, 9}, {Goal::GetFans, 9}, {Goal::ScoreGoals, 1}});  // `tap` finds the last one: it is in front
    Play t(&server, device.device());
    DailyMissionManager::getInstance()->handleEvent(Goal::ScoreGoals, 1);
    for (int i = 0; i < 2; ++i) claim(t);
    EXPECT_EQ(server.times(command::collectMissionReward), 1);
    device.kill(&server);
  });
  device.run([&] {
    FakeServer server(device.address);
    server.world.restore(device.savedWorld());
    Play t(&server, device.device());
    claim(t);
    EXPECT_EQ(server.times(command::collectMissionReward), 0);
  });
}

TEST(Missions, ALostOrOddReplyEndsInAMessageAndTheNextTryWorks) {
  Winner t;
  for (const char* reply : {"", R"({"status":"error"})", R"({"status":"ok","result":{"remainingTime":9000,"missions":[{"id":1}]}})",
                            R"({"status":"ok","result":{"remainingTime":9000,"missions":[{"id":1},{"id":99},{"id":2}]}})"}) {
    t.server.answer(command::missions, [reply](const Json&) { return reply; });
    openMissions();
    t.tap("Okay");
    ASSERT_TRUE(t.comes([] { return Play::popups() == 0; }));
  }
  t.server.answer(command::missions, {});
  t.server.refuse(command::assignMissions, "Server is busy");
  openMissions();
  t.tap("Okay");
  t.server.answer(command::assignMissions, {});
  drawMissions(t);
}

TEST(Missions, ALostClaimCanBeMadeAgainAndARefusedOneLeadsToTheTitle) {
  Winner t;
  drawMissions(t);
  completeAll();
  t.server.answer(command::collectMissionReward, [](const Json&) { return ""; });
  t.server.refuse(command::missions, "Server is busy");
  for (const int offered : {2, 3}) {  // the server names them anew the second time
    openMissions();
    t.tap("missionGold");
    t.tap("Okay");
    EXPECT_TRUE(t.agreesWithServer());
    EXPECT_TRUE(t.comes([&] { return t.popups() == 0 && DailyMissionManager::getInstance()->notificationCount() == offered; })) << offered;
    t.server.answer(command::missions, {});
  }

  t.server.refuse(command::collectMissionReward);
  openMissions();
  t.tap("missionGold");
  EXPECT_TRUE(t.comes([] { return delegate()->pageState == pages::Splash; }));
}

TEST(Missions, AClaimThatNeverReachedTheServerCanBeMadeAfterTheNextLogin) {
  Winner t;
  drawMissions(t);
  completeAll();
  t.server.mute(command::collectMissionReward);
  openMissions();
  t.tap("missionGold");
  ASSERT_TRUE(t.hears(command::collectMissionReward));
  t.server.forgetSessions();
  t.server.drop();
  ASSERT_TRUE(t.sees("Connection Lost"));
  t.logIn(t.server);

  t.server.mute(command::collectMissionReward, false);
  int gold = t.money().gold;
  for (const DailyMission& mission : todaysMissions()) gold += mission.reward;
  openMissions();
  ASSERT_TRUE(t.sees("missionDiamonds"));
  t.step(40);
  t.tap("missionDiamonds");
  ASSERT_TRUE(t.sees("Next Missions"));
  EXPECT_EQ(t.money().gold, gold);
}

TEST(Missions, GoOnBeingCountedAndShownThoughTheServerIsBusyAfterTheNextLogin) {
  Winner t;
  drawMissions(t);
  const DailyMission last = todaysMissions().at(2);  // its row is drawn in front, so `tap` finds its button
  DailyMissionManager::getInstance()->handleEvent(last.type, last.target, last.paramText);
  openMissions();
  t.tap("missionGold");
  ASSERT_TRUE(t.hears(command::collectMissionReward));
  t.server.refuse(command::missions, "Server is busy");
  t.logIn(t.server);
  completeAll();
  EXPECT_EQ(DailyMissionManager::getInstance()->notificationCount(), 2);
  openMissions();
  ASSERT_TRUE(t.sees("missionDiamonds"));
  t.step(40);
  t.tap("missionDiamonds");
  EXPECT_TRUE(t.hears(command::collectMissionReward, 4));
}

TEST(Missions, WhatWasCollectedOnAnotherDeviceIsNotOfferedAfterTheNextLogin) {
  Winner t;
  drawMissions(t);
  completeAll();
  t.server.as("ada").ask(command::collectMissionReward, {{"reward_type", "gold"}, {"id", todaysMissions().at(0).type}});
  t.logIn(t.server);
  EXPECT_TRUE(t.comes([] { return DailyMissionManager::getInstance()->notificationCount() == 2; }));
}

TEST(Missions, StandTheMonkey) {
  Winner t;
  drawMissions(t);
  completeAll();
  letMonkeyLoose(t, {.server = &t.server, .open = [] { openMissions(); }});
}

}  // namespace
