// The result at the end of a real match, with the screens that it leads to.
#include "../online/OnlinePlay.h"
#include "game/hud/MenuInGame.h"
#include "progress/bags/Api.h"
#include "progress/missions/Api.h"
#include "progress/missions/Commands.h"
#include "standin/Teams.h"
#include "standin/answers/Progress.h"
#include "teams/chat/Commands.h"
#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/popups/PopupManager.h"

namespace {

struct PlayedResult : OnlinePlay {
  using Goal = DailyMissionEventType;
  PlayedResult() : OnlinePlay({.pictures = false}) {}
  void beatBob() {
    ASSERT_NO_FATAL_FAILURE(playBob());
    ASSERT_NO_FATAL_FAILURE(hostedGoalFor(1));
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
  }
  void fillBagButForOne() {
    server.world.subject<standin::Bags>().of(server.player()) = {.balls = standin::Bags::goal - 1};
    TimedBag::checkTimedBagAtLogin([] {});
    ASSERT_TRUE(comes(TimedBag::canReceiveBalls));
  }
  void assignMissions() {
    const auto mission = [](Goal type, int target) { return Body{{"id", type}, {"param1", target}, {"param2", ""}, {"reward", 100}}; };
    ask(app, command::assignMissions,
        {{"missions", std::vector{mission(Goal::CompleteBag, 9), mission(Goal::AddFriends, 9), mission(Goal::GetFans, 1)}}}, {});
    DailyMissionManager::getInstance()->fetchMissionData({}, false);
  }
  void closeTop() {
    awaitPopup();
    PopupManager::getInstance()->openStack().back()->close();
  }
};

TEST_F(PlayedResult, AWinFillsTheBagAndThenShowsTheCompletedMission) {
  assignMissions();
  ASSERT_NO_FATAL_FAILURE(fillBagButForOne());
  ASSERT_NO_FATAL_FAILURE(beatBob());
  ASSERT_TRUE(sees("Daily Missions", 30));
  EXPECT_FALSE(TimedBag::canReceiveBalls());
  const int before = UserSettings::getInstance()->getGold();
  tap("missionGold");
  ASSERT_TRUE(comes([&] { return UserSettings::getInstance()->getGold() == before + 100; }));
  closeTop();
  EXPECT_TRUE(sees(intFormat(UserSettings::getInstance()->getSupporters())));
  EXPECT_TRUE(sees(intFormat(before + 100))) << "with the mission's gold";
  EXPECT_TRUE(find("home"));
}

TEST_F(PlayedResult, ALossFillsNoBag) {
  assignMissions();
  ASSERT_NO_FATAL_FAILURE(fillBagButForOne());
  ASSERT_NO_FATAL_FAILURE(playBob());
  DailyMissionManager::getInstance()->handleEvent(Goal::GetFans, 1);
  ASSERT_NO_FATAL_FAILURE(hostedGoalFor(2));
  runOutHostedClock();
  ASSERT_TRUE(sees("Daily Missions", 40)) << "after all else";
  EXPECT_TRUE(TimedBag::canReceiveBalls());
}

TEST_F(PlayedResult, TheBagKnowsOfAWinWhoseBallWasNotWaitedFor) {
  ASSERT_NO_FATAL_FAILURE(fillBagButForOne());
  ASSERT_NO_FATAL_FAILURE(beatBob());
  result().nextMatchCallback();
  EXPECT_TRUE(comes([] { return !TimedBag::canReceiveBalls(); }));
}

TEST_F(PlayedResult, ComesBackAfterAProfileAndAScreenshotAndIsSharedOnce) {
  server.world.seed<standin::Teams>();
  TeamManager::getInstance()->fetchTeamData(true, [] {});
  ASSERT_TRUE(comes([] { return TeamManager::getInstance()->hasTeam(); }));
  server.answer(command::playerRank, [](const Json&) { return R"({"status":"ok","result":{"rank":4321}})"; });
  ASSERT_NO_FATAL_FAILURE(beatBob());
  const auto& popups = PopupManager::getInstance()->openStack();
  EXPECT_TRUE(sees("4.321")) << "the rank after the match";
  EXPECT_TRUE(find("emotes"));

  tap("opponentProfile");
  ASSERT_TRUE(sees("Last Matches"));
  closeTop();

  tap("screenshot");
  ASSERT_TRUE(comes([&] { return findText("Share on") && !find("home"); }));
  closeTop();
  ASSERT_TRUE(sees("home"));

  tap("teamShare");
  dismiss("share this match", "Yes");
  EXPECT_TRUE(comes([&] { return server.times(command::writeOnWallByLobby) == 1; }));
  tap("teamShare");
  EXPECT_EQ(popups.size(), 1u);

  std::pair<int, int> wins;
  result().fetchMatchHistory(record().ownResult.userId, record().opponentResult.userId, [&](int own, int bobs) { wins = {own, bobs}; });
  EXPECT_TRUE(comes([&] { return wins == std::pair(1, 0); }));
}

TEST_F(PlayedResult, HasItsSmileysWheneverItIsInFront) {
  const auto keyboardLooks = [&] {
    tap("emotes");
    const int opacity = static_cast<ButtonImage*>(find("write"))->holder->child("face")->opacity();
    tap("emotes");
    return opacity;
  };
  ASSERT_NO_FATAL_FAILURE(playBob());
  tap("settings");
  runOutHostedClock();
  ASSERT_TRUE(resultComes());
  ASSERT_TRUE(sees("emotes", 5)) << "though the settings were open at the final whistle";
  EXPECT_LT(keyboardLooks(), 255) << "nobody can write any more";
  tap("opponentProfile");
  ASSERT_TRUE(sees("Last Matches"));
  EXPECT_FALSE(find("emotes"));
  closeTop();
  EXPECT_TRUE(sees("emotes", 5));
  back();
  EXPECT_FALSE(game().stage.menuInGame->isOpen());
}

TEST_F(PlayedResult, TheLobbysCardKnowsTheWholeRecordAtOnce) {
  server.player().wins = 40;
  ASSERT_NO_FATAL_FAILURE(beatBob());
  server.mute(command::profile);
  open("Menu");
  EXPECT_TRUE(findText("41"));
}

}  // namespace
