// An online match: what a client's frame costs when a snapshot has come, and how many matches one core can host.
#include "match/MatchClient.h"

#include <benchmark/benchmark.h>

#include <random>

#include "match/MatchHost.h"

namespace {

// Two players who never rest, and their host.
class Busy {
 public:
  explicit Busy(const match::Rules& rules)
      : host(rules, {},
             {[this](int player, int, std::string_view bytes) {
                if (player == 0) snapshot = bytes;
              },
              {},
              {},
              {}}) {
    host.start(clock);
  }
  void tick() {
    clock += 33'334;
    for (int p : {0, 1}) {
      if (random_() % 3 == 0) press(p);
      match::writeInputPacket({match::InputPacket::unknown, uint32_t(clock), 50, inputs_[p]}, packet_);
      host.receive(p, packet_, clock);
    }
    host.update(clock);
  }
  int64_t clock = 0;
  std::string snapshot;
  match::MatchHost host;

 private:
  void press(int p) {
    const uint8_t actions[] = {0, match::button::jump, match::button::highKick, match::button::lowKick};
    if (inputs_[p].size() > 1) inputs_[p].erase(inputs_[p].begin());  // as if the host had acknowledged it
    inputs_[p].push_back({clock, uint8_t(random_() % 3), actions[random_() % 4], {}, ++seq_});
  }
  std::mt19937 random_{1};
  std::vector<match::InputEvent> inputs_[2];
  uint32_t seq_ = 0;
  std::string packet_;
};

void MatchClientRebuild250Ms(benchmark::State& run) {
  match::Rules rules;
  rules.precise = run.range(0);
  Busy match(rules);
  while (match.clock < 20'000'000) match.tick();
  // The snapshots come so late that the client must play the last 250 ms anew.
  constexpr int64_t late = 210'000;
  std::vector<std::pair<int64_t, std::string>> snapshots;
  for (int i = 0; i < 300; ++i, match.tick()) snapshots.emplace_back(match.clock + late, match.snapshot);

  match::MatchClient fresh;
  fresh.start(rules, {}, 0, 0);
  match::MatchClient client;
  std::vector<match::Event> events;
  size_t next = 0;
  for (auto _ : run) {
    if (next == 0) client = fresh;
    const auto& [clock, bytes] = snapshots[next];
    next = (next + 1) % snapshots.size();
    client.receive(bytes, clock);
    client.update(clock);
    client.takeEvents(events);
    benchmark::DoNotOptimize(client.view);
  }
}
BENCHMARK(MatchClientRebuild250Ms)->ArgName("precise")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void MatchHostTick(benchmark::State& run) {
  match::Rules rules;
  rules.precise = run.range(0);
  rules.length = 1'000'000;
  Busy match(rules);
  while (match.clock < 8'000'000) match.tick();
  for (auto _ : run) match.tick();
  run.counters["matches"] = benchmark::Counter(double(run.iterations()) / 30, benchmark::Counter::kIsRate);
}
BENCHMARK(MatchHostTick)->ArgName("precise")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
