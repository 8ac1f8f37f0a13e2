// What screens cost that are built from a reply: the longest frame from the request until they are open. Each must fit into one frame.
#include <chrono>
#include <thread>

#include "Stage.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "core/UserSettings.h"
#include "net/servers/ServerManager.h"
#include "progress/bags/Commands.h"
#include "progress/bags/TimedBagReveal.h"
#include "progress/social/Api.h"
#include "social/news/Api.h"
#include "social/profile/Api.h"
#include "standin/FakeServer.h"
#include "ui/popups/PopupManager.h"

namespace {

struct EmptyPage : Page {
  void build() override {}
};

// Ada, logged in at the demonstration.
struct Visitor {
  Visitor() {
    server.world.seed();
    ServerManager::getInstance()->chooseServer(server.address(), FakeServer::port);
    UserSettings::getInstance()->setLoggedIn(true, "ada", server.addPlayer("ada", "rope-and-ladder").password);
    delegate()->justLoggedIn = true;
    longestFrameUntil([] { return delegate()->pageState == pages::Modes && !delegate()->pageSwitching; });
    showPage(make<EmptyPage>());
    program.step(2);
  }

  static double secondsOf(const Fn& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }

  std::optional<double> longestFrameUntil(const std::function<bool()>& done) {
    double longest = 0;
    for (int frame = 0; frame < 2000; ++frame) {
      longest = std::max(longest, secondsOf([this] { program.step(); }));
      if (done()) return longest;
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return {};
  }

  void measure(benchmark::State& run, const Fn& open, const std::function<bool()>& stands) {
    for (auto _ : run) {
      const double opening = secondsOf(open);
      const std::optional<double> longest = longestFrameUntil(stands);
      if (!longest) return run.SkipWithError("The screen did not open.");
      run.SetIterationTime(opening + *longest);
      PopupManager::getInstance()->closeAllPopups(delegate()->pageState);
      program.step();
    }
  }

  FakeServer server;
  GameApp game;
  TestApp program{game, {.pictures = false}};
};

void byLongestFrame(benchmark::internal::Benchmark* run) { run->UseManualTime()->Iterations(50)->Unit(benchmark::kMillisecond); }

void OpenProfile(benchmark::State& run) {
  Visitor ada;
  ada.measure(
      run, [&] { showUserProfile(ada.server.player("bob").idText()); }, [&] { return ada.program.findText("Last Matches"); });
}
BENCHMARK(OpenProfile)->Apply(byLongestFrame);

void OpenNews(benchmark::State& run) {
  Visitor ada;
  ada.measure(
      run, [] { openNews(); }, [&] { return ada.program.findText("A new season"); });
}
BENCHMARK(OpenNews)->Apply(byLongestFrame);

void OpenFreeGold(benchmark::State& run) {
  Visitor ada;
  ada.measure(run, openFreeGold, [&] { return ada.program.findText("Subscribe"); });
}
BENCHMARK(OpenFreeGold)->Apply(byLongestFrame);

// With the taps that bring out its three prizes.
void OpenTimedBag(benchmark::State& run) {
  Visitor ada;
  ada.server.answer(command::openBag, [](const Json&) {
    return R"({"status":"ok","result":{"bag":[{"type":"gold","amount":500},{"type":"head","amount":5},{"type":"diamond","amount":9}]}})";
  });
  const auto emptied = [&] {
    if (ada.program.find("getReward")) return true;
    ada.program.press(Vec2{.5_w, .26_h});
    ada.program.release();
    return false;
  };
  ada.measure(
      run, [] { openPopup<TimedBagReveal>([] {}); }, emptied);
}
BENCHMARK(OpenTimedBag)->Apply(byLongestFrame)->Iterations(10);

}  // namespace
