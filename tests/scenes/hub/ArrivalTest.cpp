// What a login brings, wherever the player lands: after a lost line that is where he was last.
#include "Visit.h"
#include "core/RobotMatches.h"
#include "game/skills/Api.h"
#include "game/skills/Commands.h"
#include "progress/events/Api.h"
#include "progress/events/Commands.h"
#include "progress/missions/Api.h"
#include "progress/missions/Commands.h"
#include "standin/Teams.h"
#include "standin/answers/Progress.h"
#include "store/boosters/Api.h"
#include "teams/service/Api.h"
#include "teams/service/Commands.h"

namespace {

struct Arrival : Visit, testing::WithParamInterface<const char*> {
  void leave() {
    open(GetParam());
    pass(1);
    closeAll();
    d->justLoggedIn = true;  // so that the title goes on without a tap
    open("Splash");
  }
  bool isBack() {
    return comes([&] { return d->currentPageName == GetParam() && !d->pageSwitching; });
  }
};
INSTANTIATE_TEST_SUITE_P(On, Arrival, testing::Values("Modes", "Menu"), [](auto& info) { return info.param; });

TEST_P(Arrival, BringsWhatTheLoginDidNot) {
  leave();
  standin::Player& ada = server.player();
  ada.timed["combined_ticket"] = server.world.now() + 3600;
  ada.skills["move"] = 3;
  server.world.subject<standin::Teams>().found(ada, "Rovers");
  server.world.subject<standin::Events>().announce({.type = "openBag"});
  std::vector<Body> missions;
  for (const auto type : {DailyMissionEventType::AddFriends, DailyMissionEventType::GetFans, DailyMissionEventType::ScoreGoals})
    missions.push_back({{"id", type}, {"param1", 1}, {"param2", ""}, {"reward", 100}});
  server.as("ada").ask(command::assignMissions, {{"missions", missions}});
  server.meddler = [this](int number, const std::function<standin::Answer()>& honest) {
    const std::set late{command::missions, command::skills, command::runningEvent, command::teamDetail};
    return d->pageState == pages::Splash && late.contains(number) ? standin::Answer{} : honest();
  };

  ASSERT_TRUE(isBack());
  pass(3);
  EXPECT_GT(SpecialProductManager::getInstance()->getX2TimeLeft(Booster::combinedTicket), 0);
  EXPECT_EQ(PlayerSkillManager::getInstance()->getSkillLevel(SkillType::move), 3);
  EXPECT_TRUE(TeamManager::getInstance()->hasTeam());
  EXPECT_TRUE(EventManager::getInstance()->isEventActive());
  EXPECT_EQ(find("event") != nullptr, d->pageState == pages::Modes);
  EXPECT_TRUE(DailyMissionManager::getInstance()->hasMission(DailyMissionEventType::ScoreGoals));
}

TEST_P(Arrival, TakesUpWhatHasWaitedForIt) {
  leave();
  robotMatchReports() = R"({"won":1})";
  server.answer(command::acceptMatchRequest, [](const Json&) { return R"({"status":"ok"})"; });
  d->onReceiveMatchRequest(Json::parse(R"({"userid":"7","username":"Mr 7"})"), true, true);
  ASSERT_TRUE(isBack());
  EXPECT_TRUE(hears(command::acceptMatchRequest));
  EXPECT_TRUE(hears(command::matchResult));
}

}  // namespace
