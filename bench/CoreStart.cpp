// From the launch of the real program to its first picture. In a window only where there is a display.
#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <optional>

namespace {

namespace fs = std::filesystem;

struct FirstPicture {
  double ms = 0;
  double mainThreadMs = 0;
};

[[noreturn]] void becomeProgram(const fs::path& data, bool hidden, int out) {
  const std::string program = fs::read_symlink("/proc/self/exe").parent_path() / "online-brisko";
  dup2(out, STDOUT_FILENO);
  execl(program.c_str(), program.c_str(), "--stats", "--data", data.c_str(), hidden ? "--shot" : nullptr, "/dev/null", nullptr);
  _exit(1);
}

std::optional<FirstPicture> launch(const fs::path& data, bool hidden) {
  int ends[2];
  if (pipe(ends) != 0) return {};
  const pid_t program = fork();
  if (program == 0) becomeProgram(data, hidden, ends[1]);
  close(ends[1]);
  FILE* said = fdopen(ends[0], "r");
  FirstPicture first;
  const bool shown = std::fscanf(said, "First picture after %lf ms, %lf", &first.ms, &first.mainThreadMs) == 2;
  if (program > 0) kill(program, SIGKILL);
  wait(nullptr);
  std::fclose(said);
  return shown ? std::optional(first) : std::nullopt;
}

void Start(benchmark::State& run, bool hidden) {
  const fs::path data = fs::temp_directory_path() / ("bench-start-" + std::to_string(getpid()));
  for (auto _ : run) {
    const auto first = launch(data, hidden);
    if (!first) {
      run.SkipWithError("The game showed nothing");
      break;
    }
    run.SetIterationTime(first->ms / 1000);
    run.counters["main thread ms"] = first->mainThreadMs;
  }
  fs::remove_all(data);
}
BENCHMARK_CAPTURE(Start, hidden, true)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(2);
BENCHMARK_CAPTURE(Start, window, false)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(2);

}  // namespace
