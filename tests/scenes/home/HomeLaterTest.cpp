// What the home page does because of what the player did elsewhere.
#include <gtest/gtest.h>

#include "Play.h"
#include "core/Commands.h"
#include "core/Delegate.h"
#include "core/Stored.h"
#include "progress/missions/Api.h"
#include "progress/missions/Commands.h"
#include "scenes/home/Api.h"
#include "scenes/home/ModeRow.h"
#include "social/friends/Commands.h"
#include "standin/Teams.h"
#include "standin/answers/News.h"
#include "store/catalogue/Api.h"
#include "store/page/Api.h"
#include "teams/service/Api.h"
#include "ui/Counters.h"

namespace {

struct PreparedServer {
  explicit PreparedServer(const std::function<void(FakeServer&)>& prepare) { prepare(server); }
  FakeServer server;
};

struct AtHome : PreparedServer, Play {
  explicit AtHome(const std::function<void(FakeServer&)>& prepare = [](FakeServer&) {}) : PreparedServer(prepare), Play(&server) {
    pass(1);
    closeAll();
  }
  void slideTo(std::string_view card) {
    auto& row = static_cast<ModeRow&>(*find("modes"));
    row.axis.pending = 0;
    row.axis.at = std::clamp(.5_w - row.child(card)->pos().x, row.axis.lo, 0.f);
    step();
  }
  bool badgeShows(std::string_view name, std::string_view text) {
    return comes([&] {
      const auto* badge = dynamic_cast<Badge*>(find(name));
      return text == (badge ? badge->label->text() : "");
    });
  }
};

TEST(HomeLater, TheSocialCardOpensOnRequestsWhileThereAreAny) {
  AtHome t([](FakeServer& server) { server.as("eve").ask(command::addFriend, {{"fid", server.player().id}}); });
  t.slideTo("social");
  ASSERT_TRUE(t.badgeShows("socialBadge", "1"));
  t.tap("social");
  t.tap("accept");
  t.tap("close");
  EXPECT_TRUE(t.badgeShows("socialBadge", ""));
  t.tap("social");
  EXPECT_TRUE(t.sees("friend eve"));
  t.tap("close");
  t.server.as("bob").ask(command::addFriend, {{"fid", t.server.player().id}});
  t.dismiss("bob wants to be your friend.");
  EXPECT_TRUE(t.badgeShows("socialBadge", "1"));
}

TEST(HomeLater, AFriendRequestThatCameOnAnotherPageIsCounted) {
  AtHome t;
  t.open("Store");
  t.server.as("bob").ask(command::addFriend, {{"fid", t.server.player().id}});
  t.dismiss("bob wants to be your friend.");
  t.open("Modes");
  t.slideTo("social");
  EXPECT_TRUE(t.badgeShows("socialBadge", "1"));
}

TEST(HomeLater, TheNewsThatNobodyHasReadStandOutOnce) {
  AtHome t([](FakeServer& server) { server.world.subject<standin::News>().announcements = {{.title = "Stale"}, {.title = "Fresh"}}; });
  Stored<int>("prevAnnouncementID") = 1;
  ModesScene::updateBadges(true);
  ASSERT_TRUE(t.badgeShows("newsBadge", "1"));
  for (const bool unread : {true, false}) {
    t.tap("news");
    ASSERT_TRUE(t.sees("Stale"));
    const auto colour = [&](const char* title) { return t.findText(title)->parent()->children().front()->tint(); };
    EXPECT_EQ(colour("Fresh") != colour("Stale"), unread);
    t.tap("close");
    EXPECT_TRUE(t.badgeShows("newsBadge", ""));
  }
}

TEST(HomeLater, WhoAskedForFriendshipMeanwhileIsCountedAsSoonAsTheServerTells) {
  AtHome t;
  t.server.answer(command::friendRequestCount, [](const Json&) { return R"({"status":"ok","result":{"count":3}})"; });
  t.server.mute(command::friendRequestCount);
  t.logIn(t.server);
  t.pass(20);
  t.server.mute(command::friendRequestCount, false);
  t.open("Modes");
  t.slideTo("social");
  EXPECT_TRUE(t.badgeShows("socialBadge", "3"));
}

TEST(HomeLater, ANotificationOfARequestLeadsToIt) {
  AtHome t;
  t.open("Menu");  // where the login would lead back to
  delegate()->openNewFriends = delegate()->justLoggedIn = true;
  t.open("Splash");
  EXPECT_TRUE(t.sees("friendsTab"));
  t.tap("close");
  t.open("Modes");
  t.pass(1);
  EXPECT_EQ(t.popups(), 0u);
}

TEST(HomeLater, ShowsTheBalancesThatTheServerHasByNow) {
  AtHome t;
  t.open("Store");
  t.pass(3);
  t.server.player().give({.gold = 777});
  t.open("Modes");
  EXPECT_TRUE(t.sees("5.777"));
}

TEST(HomeLater, TheUpgradeCardBeckonsUntilTheSkillsHaveBeenSeen) {
  AtHome t([](FakeServer& server) {
    server.player().startWith({.gold = 10});
    server.meddler = [](int number, const std::function<standin::Answer()>& honest) {  // the login brings no skills
      return number == command::skills && delegate()->pageState == pages::Splash ? standin::Answer{} : honest();
    };
  });
  ASSERT_TRUE(t.badgeShows("upgradeBadge", "!"));
  t.tap("upgrade");
  t.tap("close");
  EXPECT_TRUE(t.badgeShows("upgradeBadge", ""));
}

TEST(HomeLater, AMatchThatCompletesAMissionLeadsToItsReward) {
  AtHome t([](FakeServer& server) {
    std::vector<Body> missions;
    for (const auto type : {DailyMissionEventType::AddFriends, DailyMissionEventType::GetFans, DailyMissionEventType::ScoreGoals})
      missions.push_back({{"id", type}, {"param1", 1}, {"param2", ""}, {"reward", 100}});
    server.as("ada").ask(command::assignMissions, {{"missions", missions}});
  });
  t.open("Store");
  DailyMissionManager::getInstance()->handleEvent(DailyMissionEventType::ScoreGoals, 1);
  t.open("Modes");
  ASSERT_TRUE(t.badgeShows("missionsBadge", "1"));
  t.tap("missionGold");
  t.pass(5);  // the coins fly
  t.tap("close");
  EXPECT_TRUE(t.badgeShows("missionsBadge", ""));
}

TEST(HomeLater, TheNextDaysMissionsAreToldToWhoStaysAtHome) {
  AtHome t([](FakeServer& server) { server.refuse(command::missions); });
  t.server.answer(command::missions, {});
  t.slideTo("missions");
  t.sleep(60);
  ASSERT_TRUE(t.badgeShows("missionsBadge", "3")) << "though the first answer was no";
  for (int day = 0; day < 2; ++day) {
    t.tap("missions");
    ASSERT_TRUE(t.sees("Remaining Time"));
    t.tap("close");
    ASSERT_TRUE(t.badgeShows("missionsBadge", ""));
    const int asked = t.server.times(command::missions);
    t.sleep(86400);
    ASSERT_TRUE(t.badgeShows("missionsBadge", "3")) << day;
    EXPECT_EQ(t.server.times(command::missions), asked) << "which begins the day while the player is away";
  }
}

TEST(HomeLater, TheStoresSignTellsOfWhatIsNew) {
  AtHome t;
  EXPECT_FALSE(t.find("newItems"));
  QXAssetManager::getInstance()->markNew("head", 20);
  t.open("Modes");
  EXPECT_TRUE(t.sees("newItems"));
}

TEST(HomeLater, WhereOpponentsAreDrawnAtRandomNoFanBoardOpens) {
  AtHome t;
  delegate()->randomMatchmaking = true;
  for (const char* page : {"Modes", "Menu"}) {
    t.open(page);
    t.pass(1);
    t.tap("fans");
    t.pass(1);
    EXPECT_EQ(t.popups(), 0u) << page;
  }
}

TEST(HomeLater, AdviceToUpgradeLeadsToTheSkills) {
  AtHome t;
  delegate()->page("Modes", {{"openUpgradePopup", "OK"}}, false);
  EXPECT_TRUE(t.sees("Player Power"));
}

TEST(HomeLater, TheTeamsCardTellsOfTheWeekend) {
  AtHome t([](FakeServer& server) {
    server.world.shiftToWeekend();
    server.world.seed<standin::Teams>();
  });
  EXPECT_TRUE(t.sees("teamMatches"));
  while (t.server.world.weekend()) t.server.world.shift(86400);
  bool known = false;
  TeamManager::getInstance()->fetchTeamData(true, [&] { known = true; });
  ASSERT_TRUE(t.comes([&] { return known; }));
  t.step();
  EXPECT_FALSE(t.find("teamMatches"));
}

}  // namespace
