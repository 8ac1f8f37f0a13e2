// What the team screens cost to open, and a frame of the leaderboard on the move: 3,000 teams may cost no more than 50.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "teams/screens/PopupTeamList.h"

namespace {

struct BoardPage : Page {
  void build() override {}
};

struct BoardStage {
  BoardStage() {
    showPage(make<BoardPage>());
    program.step(2);
  }
  GameApp game;
  TestApp program{game, {.pictures = false}};
};

void ScrollTeamBoard(benchmark::State& run) {
  BoardStage stage;
  PageOf<Team> board;
  for (int i = 1; i <= run.range(0); ++i)
    board.rows.push_back(
        {.clanId = i, .name = sformat("Team %i", i), .icon = i % 57, .memberApproved = 12, .totalSupporter = i, .rank = i});
  openPopup<PopupTeamList>(int(run.range(0) / 2), TeamListButton::none, board);
  stage.program.step(40);
  stage.program.press(Vec2{640, 100});
  int travelled = 0;
  for (auto _ : run) {
    travelled = (travelled + 20) % 2000;  // to and fro
    stage.program.drag(Vec2{640, float(100 + std::min(travelled, 2000 - travelled))});
    stage.program.step();
    NoChip chip;
    Loop::get().draw(chip);
    run.counters["quads"] = chip.quads;
  }
}
BENCHMARK(ScrollTeamBoard)->ArgName("teams")->Arg(50)->Arg(3000)->Unit(benchmark::kMicrosecond);

void OpenFullTeamSheet(benchmark::State& run) {
  BoardStage stage;
  TeamWithMembers team{{.clanId = 1, .name = "Big Heads", .memberApproved = 24}};
  for (int i = 1; i <= 24; ++i)
    team.members.push_back({.userName = sformat("player%i", i), .style = {.head = i}, .userId = to_string(i), .role = CaptainType::member});
  for (auto _ : run) {
    openTeamSheet(team)->close();
    stage.program.step();
  }
}
BENCHMARK(OpenFullTeamSheet)->Unit(benchmark::kMicrosecond);

}  // namespace
