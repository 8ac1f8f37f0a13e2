// What the search screen, the picker, the skills page, the result, a match request and the live list cost to open:
// each must fit into one frame.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "game/items/PopupSelectItems.h"
#include "game/live/PopupLiveMatches.h"
#include "game/request/PopupCreateGame.h"
#include "game/result/PopupGameEnd.h"
#include "game/search/PopupSearchMatch.h"
#include "game/skills/PopupPlayerSkills.h"

namespace {

struct EmptyPage : Page {
  void build() override {}
};

constexpr auto plainly = [](PopupBase* popup) { popup->open(); };

void openAndClose(benchmark::State& run, auto made, auto open) {
  GameApp game;
  TestApp program(game, {.pictures = false});
  showPage(make<EmptyPage>());
  program.step(2);
  delegate()->offline = true;  // the picker has its stock at once
  delegate()->match = {.stakeMatch = true, .prize = 1000};
  auto* popup = made();
  for (auto _ : run) {
    open(popup);
    program.step();
    popup->close();
  }
}

void OpenSearch(benchmark::State& run) {
  openAndClose(
      run, [] { return (new PopupSearchMatch)->setUp(); }, plainly);
}
BENCHMARK(OpenSearch)->Unit(benchmark::kMicrosecond);

void OpenPicker(benchmark::State& run) {
  openAndClose(
      run, [] { return (new PopupSelectItems)->setUp(); }, plainly);
}
BENCHMARK(OpenPicker)->Unit(benchmark::kMicrosecond);

void OpenSkills(benchmark::State& run) {
  openAndClose(
      run, [] { return new PopupPlayerSkills; }, plainly);
}
BENCHMARK(OpenSkills)->Unit(benchmark::kMicrosecond);

void OpenResult(benchmark::State& run) {
  const EndRecord result;
  openAndClose(
      run, [] { return (new PopupGameEnd)->setUp(); }, [&](PopupGameEnd* popup) { popup->open(result); });
}
BENCHMARK(OpenResult)->Unit(benchmark::kMicrosecond);

void OpenMatchRequest(benchmark::State& run) {
  const auto made = [] {
    auto* request = new PopupCreateGame;
    request->setUp("1001");
    return request;
  };
  openAndClose(run, made, plainly);
}
BENCHMARK(OpenMatchRequest)->Unit(benchmark::kMicrosecond);

void OpenLiveMatches(benchmark::State& run) {
  openAndClose(
      run, [] { return new PopupLiveMatches; }, plainly);
}
BENCHMARK(OpenLiveMatches)->Unit(benchmark::kMicrosecond);

}  // namespace
