// What the home page costs at rest, what it and the lobby cost to build, and what they and the title cost to draw.
#include "Drawn.h"
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "net/servers/ServerManager.h"

namespace {

void reachHome(TestApp& program) {
  ServerManager::getInstance()->offlineRequested = true;
  program.until([] { return !delegate()->pageSwitching; });
  if (delegate()->pageState != pages::Splash) delegate()->page("Splash");
  program.waitFor([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; });
}

void HomeAtRest(benchmark::State& run) {
  GameApp game;
  TestApp program(game);
  reachHome(program);
  for (int i = 0; i < 2; ++i) {  // the second picture has the flattened backdrop
    program.pixel({});
    program.step();
  }
  run.counters["drawCalls"] = program.drawn.drawCalls;
  for (auto _ : run) program.step();
}
BENCHMARK(HomeAtRest)->Unit(benchmark::kMicrosecond);

void OpenPage(benchmark::State& run, const char* name) {
  GameApp game;
  TestApp program(game, {.pictures = false});
  reachHome(program);
  for (auto _ : run) {
    delegate()->page(name);
    program.until([] { return !delegate()->pageSwitching; });
  }
}
BENCHMARK_CAPTURE(OpenPage, home, "Modes")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenPage, lobby, "Menu")->Unit(benchmark::kMicrosecond);

void PageDrawn(benchmark::State& run, const char* name) {
  GameApp game;
  TestApp program(game);
  if (name) {
    reachHome(program);
    delegate()->page(name);
  }
  for (int i = 0; i < 3; ++i) {  // until the backdrop is flattened
    program.step(10);
    drawFrame();
  }
  for (auto _ : run) drawFrame();
  run.counters["drawCalls"] = Screen::stats().drawCalls;
  run.counters["quads"] = Screen::stats().quads;
}
BENCHMARK_CAPTURE(PageDrawn, title, nullptr)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(30);
BENCHMARK_CAPTURE(PageDrawn, home, "Modes")->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(30);
BENCHMARK_CAPTURE(PageDrawn, lobby, "Menu")->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(30);

}  // namespace
