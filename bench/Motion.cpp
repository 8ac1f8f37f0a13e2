#include <benchmark/benchmark.h>

#include "engine/Testing.h"

using namespace engine;

namespace {

struct Stage : App {
  bool onStart() override {
    showPage(make<Node>());
    return true;
  }
};

// 500 nodes with three endless actions each; the target is under a millisecond a frame, before drawing.
void moveCrowd(benchmark::State& state) {
  Stage app;
  TestApp t(app);
  for (int i = 0; i < 500; ++i) {
    Node* fan = page()->add<Node>({.at = {float(i), 100}});
    fan->run(forever(sequence(moveBy({0, 20}, .3f, ease::out(2)), moveBy({0, -20}, .3f, ease::in(2)))));
    fan->run(forever(sequence(turnTo(5, .7f, ease::inOut(3)), turnTo(-5, .7f, ease::inOut(3)))));
    fan->run(forever(sequence(delay(.5f), fadeTo(100, .25f), fadeTo(255, .25f))));
  }
  t.step();
  for (auto _ : state) {
    t.step();
    for (Node* fan : page()->children()) benchmark::DoNotOptimize(fan->world());
  }
}
BENCHMARK(moveCrowd)->Unit(benchmark::kMicrosecond);

}  // namespace
