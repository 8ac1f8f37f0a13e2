// The road from the icon to the home page, tap by tap, against the stand-in server. With SHOTS=folder in the environment its
// pictures are left there.
#include <gtest/gtest.h>

#include <cstdlib>

#include "FakeServer.h"
#include "core/Delegate.h"
#include "core/GameApp.h"
#include "core/UserSettings.h"
#include "engine/Testing.h"
#include "platform/Activity.h"

namespace {

struct Startup : testing::Test {
  void begin(engine::TestApp::Options options = {}) {
    t = std::make_unique<engine::TestApp>(app, options);
    t->step(3);
  }
  void shot(const std::string& name) {
    if (const char* folder = std::getenv("SHOTS")) t->png(std::string(folder) + "/" + name + ".png");
  }
  void tap(const char* text) {
    ASSERT_TRUE(t->waitFor([&] { return t->findText(text); })) << text;
    t->step(15);
    t->tap(t->findText(text));
  }

  GameApp app;
  FakeServer server;
  std::unique_ptr<engine::TestApp> t;
};

TEST_F(Startup, LeadsAFreshInstallToTheRegisterPage) {
  begin();
  shot("1-splash");
  ASSERT_TRUE(t->waitFor([&] { return t->findText("Stand-in"); }));
  t->step(20);
  shot("2-list");
  tap("Stand-in");
  ASSERT_TRUE(t->until([&] { return t->findText("Tap to play"); }));
  t->step(60);
  shot("3-title");
  t->tap(engine::frame() * .8f);
  ASSERT_TRUE(t->until([&] { return t->findText("New Player"); }));
  t->step(20);
  shot("4-register");
  tap("Log In");
  t->step(20);
  shot("5-login");
}

}  // namespace
