// The match page as it is played: a frame in the fullest stadium, the way in, and what fifty matches leave behind.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "Drawn.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "engine/Testing.h"
#include "game/page/Match.h"
#include "game/stadium/Stadium.h"
#include "net/servers/ServerManager.h"
#include "rooms/cups/Api.h"

namespace {

// One for all benchmarks, since the game starts once in a process.
engine::TestApp& offlineGame() {
  static auto* game = new GameApp;
  static auto* program = [] {
    auto* t = new engine::TestApp(*game);
    ServerManager::getInstance()->offlineRequested = true;
    t->waitFor([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; }, 30);
    return t;
  }();
  return *program;
}

void leaveMatch(engine::TestApp& t) {
  delegate()->page("Modes");
  t.step(5);
}

void launch(engine::TestApp& t, bool largeStadium) {
  ZebCupManager::getInstance()->gotoCustomMatch(10, -1, 0, 0, {.timed = false}, "fireball", largeStadium, 0, 1, false);
  while (!Game::current()) t.step();
}

void kickOff(engine::TestApp& t, bool largeStadium) {
  launch(t, largeStadium);
  t.until([&] { return t.findText("Start"); });
  t.step(10);
  t.tap(t.findText("Start"));
  Match& match = Game::current()->match();
  t.until([&] { return match.context.matchStarted; });
  const StadiumSide full{.supporters = 100,
                         .drum = true,
                         .torch = true,
                         .flag = true,
                         .nameTag = "Champions",
                         .jersey = 3,
                         .teamName = "Rovers",
                         .teamNumber = 1};
  StadiumSide guests = full;
  guests.jersey = 7;
  match.stage.stadium->createStadium(full, guests);
  t.step(120);
}

void MatchFrame(benchmark::State& run) {
  engine::TestApp& t = offlineGame();
  kickOff(t, run.range(0));
  for (auto _ : run) t.step();
  leaveMatch(t);
}
BENCHMARK(MatchFrame)->ArgName("large")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(3000);

void MatchFrameDrawn(benchmark::State& run) {
  engine::TestApp& t = offlineGame();
  kickOff(t, run.range(0));
  drawFrame();
  int mostCalls = 0;
  for (auto _ : run) {
    t.step();
    drawFrame();
    mostCalls = std::max(mostCalls, engine::Screen::stats().drawCalls);
  }
  run.counters["draw calls"] = mostCalls;
  leaveMatch(t);
}
BENCHMARK(MatchFrameDrawn)->ArgName("large")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(120);

// The waits on the way pass as fast as frames can be stepped.
void MatchLaunch(benchmark::State& run) {
  engine::TestApp& t = offlineGame();
  for (auto _ : run) {
    launch(t, false);
    drawFrame();
    run.PauseTiming();
    t.step(30);
    leaveMatch(t);
    run.ResumeTiming();
  }
}
BENCHMARK(MatchLaunch)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

void FiftyMatches(benchmark::State& run) {
  engine::TestApp& t = offlineGame();
  auto heapInUse = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd); };
  int played = 0;
  double afterSecond = 0;
  for (auto _ : run) {
    kickOff(t, played % 2);
    t.step(600);
    drawFrame();
    leaveMatch(t);
    t.step(180);  // unused pictures are freed a little later
    if (++played == 2) afterSecond = heapInUse();
  }
  run.counters["MB after second"] = afterSecond / 1e6;
  run.counters["growth %"] = (heapInUse() / afterSecond - 1) * 100;
}
BENCHMARK(FiftyMatches)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace
