// What a crowd of 500 costs: moving it, making it ready for the graphics chip, drawing it, reading the frame back.
#include <benchmark/benchmark.h>

#include "engine/Sprite.h"
#include "engine/Testing.h"
#include "engine/draw/GlTexture.h"
#include "engine/draw/Screen.h"
#include "engine/loop/Loop.h"

using namespace engine;

namespace {

struct Crowd {
  Crowd() {
    Screen::open(frame());
    const std::vector<uint8_t> light(64 * 64, 180);
    sheet->writeAlpha(0, 0, 64, 64, light.data());
    t.step();
    for (int i = 0; i < 500; ++i) {
      auto* fan = page()->add<Sprite>({.at = {float(i % 32) * 39 + 20, float(i / 32) * 43 + 20}}, TextureRef(sheet), Rect{2, 2, 60, 60});
      fan->run(forever(sequence(moveBy({0, 9}, .3f), moveBy({0, -9}, .3f))));
      fan->run(forever(sequence(turnBy(8, .5f), turnBy(-8, .5f))));
      fan->run(forever(sequence(scaleTo(1.1f, .4f), scaleTo(1, .4f))));
    }
  }
  std::shared_ptr<SheetTexture> sheet = std::make_shared<SheetTexture>(64, 64);
  TestApp t;
};

void CrowdMovesAndIsMadeReady(benchmark::State& run) {
  Crowd crowd;
  for (auto _ : run) {
    crowd.t.step();
    Loop::get().draw(Screen::begin());
    run.PauseTiming();
    Screen::end();
    Screen::finish();  // or the chip would fall behind
    run.ResumeTiming();
  }
  run.counters["draw calls"] = Screen::stats().drawCalls;
  run.counters["quads"] = Screen::stats().quads;
}
BENCHMARK(CrowdMovesAndIsMadeReady)->Unit(benchmark::kMillisecond);

void CrowdIsDrawnAndReadBack(benchmark::State& run) {
  Crowd crowd;
  for (auto _ : run) {
    Loop::get().draw(Screen::begin());
    Screen::end();
    benchmark::DoNotOptimize(Screen::image());
  }
}
BENCHMARK(CrowdIsDrawnAndReadBack)->Unit(benchmark::kMillisecond)->UseRealTime();

void FrameIsReadBack(benchmark::State& run) {
  Crowd crowd;
  for (auto _ : run) benchmark::DoNotOptimize(Screen::image());
}
BENCHMARK(FrameIsReadBack)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
