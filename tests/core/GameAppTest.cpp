#include "core/GameApp.h"

#include <gtest/gtest.h>

#include "core/Delegate.h"
#include "core/FrameRate.h"
#include "core/Stored.h"
#include "core/Words.h"
#include "engine/Testing.h"

TEST(Started, OpensTheTitleAndSwitchesPages) {
  GameApp app;
  engine::TestApp t(app);
  EXPECT_TRUE(t.until([] { return delegate()->pageState == pages::Splash && !delegate()->pageSwitching; }));
  for (const char* name : {"Register", "Modes", "Menu", "Store", "Game", "Splash"}) {
    t.step(5);
    delegate()->page(name);
    delegate()->page("Intro");  // lost: a switch is under way
    EXPECT_TRUE(t.until([&] { return !delegate()->pageSwitching; })) << name;
    EXPECT_EQ(delegate()->currentPageName, name);
  }
}

TEST(Started, CountsFramesInTheCorner) {
  GameApp app;
  engine::TestApp t(app, {.pictures = false});
  FrameRate::set(5);
  EXPECT_EQ(FrameRate::get(), 10);
  Stored<int>("fpsLimit") = 1000;
  EXPECT_EQ(FrameRate::get(), 500);
  FrameRate::showCounter(true);
  t.step(20);
  EXPECT_FALSE(t.findText("FPS"));
  delegate()->page("Modes");
  t.step(20);
  ASSERT_TRUE(t.findText("60 FPS"));
  EXPECT_NEAR(t.findText("60 FPS")->box().x, FrameRate::counterLeft(), 1);
  FrameRate::showCounter(false);
  EXPECT_FALSE(t.findText("FPS"));
}

struct Screens : testing::TestWithParam<std::tuple<engine::Vec2, bool, bool, float>> {};
INSTANTIATE_TEST_SUITE_P(, Screens,
                         testing::Values(std::tuple(engine::Vec2{1024, 600}, false, false, 1.f),
                                         std::tuple(engine::Vec2{1024, 601}, false, true, 1.f),
                                         std::tuple(engine::Vec2{800, 640}, true, false, 800 / 960.f)));

TEST_P(Screens, GetTheirPictures) {
  auto [size, performance, large, scale] = GetParam();
  struct App : GameApp {
    bool performance;
    bool onStart() override {
      Stored<bool>("performanceModeEnabled") = performance;
      return GameApp::onStart();
    }
  } app;
  app.performance = performance;
  engine::TestApp t(app, {.size = size, .pictures = false});
  EXPECT_EQ(delegate()->isHD(), large);
  EXPECT_EQ(delegate()->hdCapable, size.y > 600);
  EXPECT_FLOAT_EQ(getSceneScale(), scale);
}
