// The main thread's worst frame on the way to each screen of the tour, the stand-in's share included; nothing is loaded beforehand.
// First with drawing, as a player feels it, and with the memory after ten more matches; then without any drawing.
#include <benchmark/benchmark.h>

#include <ctime>
#include <fstream>
#include <optional>
#include <utility>

#include "Drawn.h"
#include "PlayedMatch.h"
#include "engine/draw/GlTexture.h"
#include "engine/loop/TestRig.h"
#include "tour/route/Tourist.h"

namespace {

double msOfThisThread() {
  timespec t;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
  return double(t.tv_sec) * 1e3 + double(t.tv_nsec) / 1e6;
}

// One of the memory sizes that the system reports for this process.
double megabytes(const std::string& field) {
  std::ifstream status("/proc/self/status");
  for (std::string word; status >> word;)
    if (double kilobytes; word == field && status >> kilobytes) return kilobytes * 1024 / 1e6;
  return 0;
}

// While it exists, it times every frame. Drawing them all would take minutes, so it draws only those that took the game over 1 ms.
class FrameWatch {
 public:
  FrameWatch() {
    engine::afterTestFrames([this] { frameEnded(); });
  }
  ~FrameWatch() { engine::afterTestFrames({}); }

  double worst = 0;

 private:
  void frameEnded() {
    constexpr double idleMs = 1;
    if (msOfThisThread() - began_ > idleMs) drawFrame();
    const double now = msOfThisThread();
    worst = std::max(worst, now - std::exchange(began_, now));
  }

  double began_ = msOfThisThread();
};

std::optional<tour::Tourist> tourist;

double worstFrameTo(const tour::Stop& stop) {
  if (!stop.goesOn) tourist->goHome();
  drawFrame();
  FrameWatch frames;
  tourist->visit(stop);
  drawFrame();
  return frames.worst;
}

void Visit(benchmark::State& run, const tour::Leg* leg, const tour::Stop* stop, bool drawn) {
  engine::decodeAhead(drawn);
  if (!tourist || stop == &leg->stops.front()) tourist.emplace(*leg, Play::Options{.pictures = drawn});
  try {
    for (auto _ : run) run.SetIterationTime(worstFrameTo(*stop) / 1000);
  } catch (const tour::Lost& lost) { run.SkipWithError(lost.what()); }
  if (drawn) run.counters["MB"] = megabytes("VmRSS:");
}

void TenMatchesMore(benchmark::State& run) {
  tourist.reset();
  engine::decodeAhead(true);
  PlayedMatch t({.pictures = true});
  bool large = false;
  for (auto _ : run) {
    t.begin({.largeStadium = std::exchange(large, !large)});
    for (int second = 0; second < 60; second += 5) {
      t.step(5 * 60);
      drawFrame();
    }
    t.open("Modes");
    t.step(180);  // unused pictures are freed a little later
    drawFrame();
  }
  run.counters["MB"] = megabytes("VmRSS:");
  run.counters["MB at most"] = megabytes("VmHWM:");
}

// A stop may go on from the one before, so each is visited once, in order.
void addTour(bool drawn) {
  for (const tour::Leg& leg : tour::legs())
    for (const tour::Stop& stop : leg.stops) {
      const std::string name = (drawn ? "Drawn/" : "Undrawn/") + leg.name + "/" + stop.name;
      auto* visit = benchmark::RegisterBenchmark(name.c_str(), Visit, &leg, &stop, drawn);
      visit->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);
    }
}

}  // namespace

int main(int argc, char** argv) {
  addTour(true);
  benchmark::RegisterBenchmark("Drawn/TenMatchesMore", TenMatchesMore)->Unit(benchmark::kMillisecond)->Iterations(10)->Repetitions(1);
  addTour(false);
  benchmark::Initialize(&argc, argv);
  benchmark::RunSpecifiedBenchmarks();
  tourist.reset();
}
