#include "engine/Testing.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "engine/Clip.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Label.h"
#include "engine/Random.h"
#include "engine/Store.h"

using namespace engine;

namespace {

// These exist only in the programs that other tests start.
struct Failing : testing::Test {
  void TestBody() override {
    TestApp t({.size = {320, 240}, .seed = 77});
    t.press({12, 34});
    page()->add<Sprite>("mistyped.png");
    page()->add<Label>({.at = {160, 120}}, "A friend is online");
    EXPECT_TRUE(t.find("a node that is not there"));
  }
};
struct Forgetful : testing::Test {
  void TestBody() override {
    static int runs = 0;
    EXPECT_EQ(++runs, 1);
  }
};
template <class T>
void enrol(const char* suite, const char* name) {
  testing::RegisterTest(suite, name, nullptr, nullptr, __FILE__, __LINE__, [] { return new T; });
}
[[maybe_unused]] const bool started = [] {
  if (!std::getenv("STARTED")) return false;
  enrol<Failing>("Started", "Fails");
  enrol<Forgetful>("StartedAlone", "Once");
  enrol<Forgetful>("StartedAlone", "Twice");
  return true;
}();

int startAgain(const std::string& tests) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  return std::system(("STARTED=1 " + program + " --gtest_filter='Started" + tests + "' >/dev/null").c_str());
}

}  // namespace

TEST(Testing, FindsWhatAPlayerWouldPress) {
  TestApp t;
  auto* behind = page()->add<Box>({.at = {100, 100}, .name = "ok"}, Color{}, Vec2{50, 50});
  auto* front = page()->add<Box>({.at = {300, 100}, .z = 2, .name = "ok"}, Color{}, Vec2{50, 50});
  page()->add<Box>({.at = {2000, 100}, .z = 3, .name = "ok"}, Color{}, Vec2{50, 50});
  page()->add<Box>({.at = {500, 100}, .z = 4, .hidden = true, .name = "ok"}, Color{}, Vec2{50, 50});
  auto shape = make<Sprite>();
  shape->size({100, 100});
  page()->add<Clip>({.at = {700, 300}, .z = 5}, shape)->add<Box>({.at = {200, 0}, .name = "ok"}, Color{}, Vec2{50, 50});
  EXPECT_EQ(t.find("ok"), front);
  front->remove();
  EXPECT_EQ(t.find("ok"), behind);
  overlay()->add<Label>({.at = {640, 360}}, "A friend is online");
  EXPECT_TRUE(t.findText("friend"));
  EXPECT_FALSE(t.findText("foe"));
}

TEST(Testing, TapsSlowlyEnoughForAButton) {
  TestApp t;
  auto* button = page()->add<Box>({.at = {100, 100}}, Color{}, Vec2{50, 20});
  double began = 0, ended = 0;
  Vec2 at;
  button->onTouch({.began = [&](const Touch& touch) { return began = seconds(), at = touch.at, true; },
                   .ended = [&](const Touch&) { ended = seconds(); }});
  double start = seconds();
  t.tap(button);
  EXPECT_EQ(at, (Vec2{125, 110}));
  EXPECT_GT(ended, began);
  EXPECT_GT(seconds() - start, 0.1);
}

TEST(Testing, BeginsTheSameEachTimeAndKeepsDataOnlyOnRequest) {
  int drawn[3];
  double epoch[3];
  std::string kept = std::filesystem::temp_directory_path() / ("kept-" + std::to_string(getpid()));
  for (int i = 0; i < 3; ++i) {
    TestApp t({.data = i ? kept : ""});
    drawn[i] = roll(1000000);
    epoch[i] = epochSeconds();
    EXPECT_EQ(store().get("gold", 0), i == 2 ? 7 : 0);
    store().set("gold", 7);
    t.sleep(3600);
    EXPECT_DOUBLE_EQ(epochSeconds(), epoch[i] + 3600);
  }
  std::filesystem::remove_all(kept);
  EXPECT_EQ(drawn[0], drawn[2]);
  EXPECT_EQ(epoch[0], epoch[2]);
}

TEST(Testing, ShowsWhatIsOnScreen) {
  TestApp t({.size = {320, 240}});
  page()->add<Box>({.at = {10, 20}}, Color{200, 100, 50}, Vec2{30, 30});
  EXPECT_EQ(t.pixel({11, 21}), (Color{200, 100, 50}));
  EXPECT_EQ(t.pixel({11, 19}), (Color{0, 0, 0}));
  EXPECT_EQ(t.drawn.drawCalls, 1);
}

TEST(Testing, WaitsAtRealPace) {
  TestApp t;
  double start = seconds();
  EXPECT_FALSE(t.waitFor([] { return false; }, 0.1f));
  EXPECT_GT(seconds() - start, 0.09);
}

TEST(Testing, KeepsPictureLogAndSeedOfAFailedTest) {
  const std::string base = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "check/failed/Started.Fails";
  EXPECT_NE(startAgain("*"), 0);  // of several, one fails
  EXPECT_EQ(readPath(base + ".png").substr(1, 3), "PNG");
  std::string log = readPath(base + ".log");
  for (auto* part : {"Seed 77", "press (12, 34)", "160 120 Label Label \"A friend is online\"", "a node that is not there",
                     "\ntests/engine/TestingTest.cpp:", "no packaged file mistyped.png"})
    EXPECT_NE(log.find(part), log.npos) << log;
  for (auto* kind : {".png", ".log"}) std::filesystem::remove(base + kind);
}

TEST(Testing, GivesEachOfSeveralTestsAProcess) { EXPECT_EQ(startAgain("Alone*"), 0); }
