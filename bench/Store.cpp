// What it costs to keep a changed setting, and to erase one.
#include "engine/Store.h"

#include <benchmark/benchmark.h>

#include "engine/Testing.h"

using namespace engine;

namespace {

void SettingIsKept(benchmark::State& run) {
  TestApp t;
  int n = 0;
  for (auto _ : run) {
    store().set("n", ++n);
    store().flush();
  }
}
BENCHMARK(SettingIsKept)->Unit(benchmark::kMicrosecond)->UseRealTime();

void SettingIsErased(benchmark::State& run) {
  TestApp t;
  for (auto _ : run) {
    store().set("n", 1);
    store().flush();
    store().erase("n");
    store().flush();
  }
}
BENCHMARK(SettingIsErased)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
