#include "app/GameApp.h"

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/FrameRate.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "core/Words.h"
#include "engine/Testing.h"
#include "engine/loop/Loop.h"
#include "net/SocketTCP.h"

TEST(Started, OpensTheTitleAndSwitchesPages) {
  GameApp app;
  engine::TestApp t(app);
  EXPECT_TRUE(t.until([] { return delegate()->pageState == pages::Splash && !delegate()->pageSwitching; }));
  for (const char* name : {"Register", "Modes", "Menu", "Store", "Game", "Splash"}) {
    t.step(5);
    delegate()->offline = true;  // the menus would lead back to the title without a server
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

// The window's cross puts the game into the background first; the exit question doesn't.
struct QuittingThreads : testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(, QuittingThreads, testing::Bool());

TEST_P(QuittingThreads, HangsUpEveryLineAfterItsLastWord) {
  FakeServer server;
  Play game(&server, {.pictures = false});
  auto* d = delegate();
  for (auto* line : {&d->retiredMatchSocket, &d->ownMatchSocket}) {
    *line = std::make_unique<SocketTCP>();
    (*line)->init(false);
    (*line)->connectSocket(server.address());
    ASSERT_TRUE(game.comes([&] { return (*line)->connected(); }));
  }
  d->matchSocket = d->ownMatchSocket.get();
  ASSERT_EQ(server.lines(), 3);

  d->cancelMatchRequest();
  if (GetParam()) game.background();
  engine::Loop::get().quit();
  EXPECT_FALSE(d->mainSocket->connected() || d->matchSocket->connected());
  EXPECT_TRUE(game.waitFor([&] { return server.step(), server.lines() == 0; }));
  EXPECT_EQ(server.times(5801), 1);
  EXPECT_EQ(server.times(103), 0);  // no logout: the next start asks for no name
  EXPECT_TRUE(UserSettings::getInstance()->loggedIn);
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
