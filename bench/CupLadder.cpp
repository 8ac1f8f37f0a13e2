// What a cup's ladder costs to open, and a frame of it while a finger drags it: the longest may cost no more than the shortest.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Page.h"
#include "rooms/cups/Api.h"
#include "rooms/cups/PopupCupMatches.h"

namespace {

struct EmptyPage : Page {
  void build() override {}
};

struct LadderStage {
  explicit LadderStage(int cup) {
    showPage(make<EmptyPage>());
    program.step(2);
    auto& cups = *ZebCupManager::getInstance();
    cups.setCupLevel(cup, cups.getNumberOfLevelsForCup(cup) / 2);
  }
  GameApp game;
  TestApp program{game, {.pictures = false}};
};

void OpenLadder(benchmark::State& run) {
  LadderStage stage(int(run.range(0)));
  for (auto _ : run) {
    openPopup<PopupCupMatches>(int(run.range(0)))->close();
    stage.program.step();
  }
}
BENCHMARK(OpenLadder)->ArgName("cup")->Arg(0)->Arg(7)->Unit(benchmark::kMicrosecond);

void DragLadder(benchmark::State& run) {
  LadderStage stage(int(run.range(0)));
  openPopup<PopupCupMatches>(int(run.range(0)));
  stage.program.step(20);
  stage.program.press(Vec2{140, 700});
  int travelled = 0;
  for (auto _ : run) {
    travelled = (travelled + 20) % 2000;  // to and fro
    stage.program.drag(Vec2{float(140 + std::min(travelled, 2000 - travelled)), 700});
    stage.program.step();
    NoChip chip;
    Loop::get().draw(chip);
    run.counters["quads"] = chip.quads;
  }
}
BENCHMARK(DragLadder)->ArgName("cup")->Arg(0)->Arg(7)->Unit(benchmark::kMicrosecond);

}  // namespace
