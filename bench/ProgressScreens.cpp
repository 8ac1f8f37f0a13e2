// What the missions board, the wheel, an event's reward and a bag cost to open, and a frame of the wheel: each must fit into one frame.
#include "Stage.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "progress/bags/Api.h"
#include "progress/events/Api.h"
#include "progress/missions/MissionDraw.h"
#include "progress/missions/MissionService.h"
#include "progress/missions/PopupDailyMission.h"
#include "progress/wheel/WheelScreen.h"
#include "ui/popups/PopupManager.h"

namespace {

struct EmptyPage : Page {
  void build() override {}
};

// A player with three missions, a streak and two free spins, as if the server had said so.
struct Rewarded {
  Rewarded() {
    showPage(make<EmptyPage>());
    program.step(2);
    delegate()->offline = true;
    MissionService::get().today.missions = MissionDraw{.totalMissionsCount = 30, .secondsLeft = 9000}.from(missionTable(0));
    MissionService::get().consecutiveMissionsCount = 2;
    WheelService& wheel = WheelService::get();
    wheel.freePrizes.fill({"gold", 1000});
    wheel.specialPrizes.fill({"diamond", 50});
    wheel.freeSpinsLeft = 2;
    wheel.dailySpinCount = 3;
  }

  GameApp game;
  TestApp program{game, {.pictures = false}};
};

void openAndClose(benchmark::State& run, const Fn& open) {
  Rewarded player;
  for (auto _ : run) {
    open();
    player.program.step();
    PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
  }
}

void OpenMissions(benchmark::State& run) {
  openAndClose(run, [] { openPopup<PopupDailyMission>(true, Fn()); });
}
BENCHMARK(OpenMissions)->Unit(benchmark::kMicrosecond);

void OpenWheel(benchmark::State& run) {
  openAndClose(run, [] { openPopup<WheelScreen>(); });
}
BENCHMARK(OpenWheel)->Unit(benchmark::kMicrosecond);

void OpenEventReward(benchmark::State& run) {
  openAndClose(run, [] { EventManager::getInstance()->showEventCompletedPopup("spin", 3); });
}
BENCHMARK(OpenEventReward)->Unit(benchmark::kMicrosecond);

void OpenBoughtBag(benchmark::State& run) {
  openAndClose(run, [] { openSummerBag("head", 5); });
}
BENCHMARK(OpenBoughtBag)->Unit(benchmark::kMicrosecond);

void WheelFrame(benchmark::State& run) {
  Rewarded player;
  openPopup<WheelScreen>();
  for (auto _ : run) player.program.step();
}
BENCHMARK(WheelFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
