// What the team's weekend, its bags and the settings cost to open: each must fit into one frame.
#include "Stage.h"
#include "account/login/PopupLogout.h"
#include "account/settings/Api.h"
#include "account/settings/PopupButtonSettings.h"
#include "account/settings/PopupFrameRate.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "core/UserSettings.h"
#include "teams/bags/Api.h"
#include "teams/service/Api.h"
#include "teams/weekend/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

struct BlankPage : Page {
  void build() override {}
};

TeamMatchLeadersItem rankedTeam(int rank) {
  TeamMatchLeadersItem team;
  team.teamId = team.rank = team.flagIndex = rank;
  team.name = "Harbour Lions";
  team.point = 900 / rank;
  return team;
}

std::vector<TeamMatchLeadersItem> fiveBestTeams() { return {rankedTeam(1), rankedTeam(2), rankedTeam(3), rankedTeam(4), rankedTeam(5)}; }

// Fills in what the screens read from the manager, because no server runs here.
void fillWeekendAndBags() {
  TeamManager& teams = *TeamManager::getInstance();
  auto& page = const_cast<TeamMatchesPageData&>(teams.getTeamMatchesData());
  page.timeLeft = engine::Deadline::in(100'000);
  page.topTeams = fiveBestTeams();
  page.myRankDetail = rankedTeam(12);
  page.rewards.clear();
  for (int tier = 1; tier <= 5; ++tier) page.rewards.push_back({10 * tier, "gold", 60'000 / tier, tier});
  page.specialMatches.assign(6, {"1", "2", "winner", "loser", 5, 3, 1, 2});

  auto& bags = const_cast<BagDataNew&>(teams.getBagDataNew());
  bags.deadlineBeforeNextWeek = true;
  bags.bagType = BagTypeNew::silver;
  bags.missionId = 14;
  teams.clanBagOpenUserCount = 0;
}

void OpenScreen(benchmark::State& run, void (*open)()) {
  GameApp game;
  TestApp program(game, {.pictures = false});
  showPage(make<BlankPage>());
  program.step(2);
  fillWeekendAndBags();
  UserSettings::getInstance()->sawInfoTeamMatch = true;
  for (auto _ : run) {
    open();
    program.step();
    PopupManager::getInstance()->closeLastPopup();
  }
}

void openFullReport() {
  TeamMatchReportUserInfo member;
  member.userName = "player";
  openTeamMatchReport(TeamMatchReportStruct(24, member));
}

BENCHMARK_CAPTURE(OpenScreen, Weekend, [] { openTeamMatches(); })->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, WeekendAwaited, [] { openTeamMatchesAwaiting(fiveBestTeams()); })->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, WeekendReport, openFullReport)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, TeamBags, [] { openTeamBags(); })->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, Settings, openSettings)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, Controls, [] { openPopup<PopupButtonSettings>(); })->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, FrameRate, [] { openPopup<PopupFrameRate>(); })->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenScreen, Account, [] { openPopup<PopupLogout>(); })->Unit(benchmark::kMicrosecond);

}  // namespace
