// From the start of the program to the first picture of the title page, and where the time goes.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <filesystem>

#include "core/Delegate.h"
#include "core/GameApp.h"
#include "engine/loop/Loop.h"
#include "engine/draw/Screen.h"
#include "engine/Switches.h"

namespace {

double ms() { return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// What the desktop program does, hidden. A process of its own each time, since the game starts once.
void play(int out) {
  std::array<double, 4> times{ms()};
  engine::launchOption("data", "/tmp/bench-start");
  engine::Screen::open({1280, 720});
  times[1] = ms();
  GameApp game;
  engine::Loop::get().start(game, {1280, 720});
  times[2] = ms();
  do {
    engine::Loop::get().frame(1 / 60.f);
    engine::Loop::get().draw(engine::Screen::begin());
    engine::Screen::end();
    engine::Screen::image();  // waits for the chip
  } while (delegate()->pageState != pages::Splash);
  times[3] = ms();
  _exit(write(out, &times, sizeof times) != sizeof times);
}

void Start(benchmark::State& run) {
  std::array<double, 3> sums{};
  for (auto _ : run) {
    int ends[2];
    if (pipe(ends) != 0 || fork() == 0) play(ends[1]);
    std::array<double, 4> times{};
    if (read(ends[0], &times, sizeof times) != sizeof times) run.SkipWithError("The game did not start");
    wait(nullptr);
    close(ends[0]);
    close(ends[1]);
    for (int i = 0; i < 3; ++i) sums[i] += times[i + 1] - times[i];
    run.SetIterationTime((times[3] - times[0]) / 1000);
  }
  const char* steps[] = {"context ms", "game ms", "picture ms"};
  for (int i = 0; i < 3; ++i) run.counters[steps[i]] = {sums[i], benchmark::Counter::kAvgIterations};
}
BENCHMARK(Start)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

// The program with all its libraries, ended by a wrong switch.
void Load(benchmark::State& run) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "online-brisko";
  for (auto _ : run) {
    if (fork() == 0) {
      close(STDERR_FILENO);
      execl(program.c_str(), program.c_str(), "--none", nullptr);
      _exit(1);
    }
    wait(nullptr);
  }
}
BENCHMARK(Load)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(10);

}  // namespace
