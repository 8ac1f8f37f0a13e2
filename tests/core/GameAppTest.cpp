#include "core/GameApp.h"

#include <gtest/gtest.h>

#include "core/Delegate.h"
#include "engine/Testing.h"

namespace {

struct Started : testing::Test {
  GameApp app;
  engine::TestApp t{app};
};

TEST_F(Started, OpensTheTitleAndSwitchesPages) {
  EXPECT_TRUE(t.until([] { return delegate()->pageState == pages::Splash && !delegate()->pageSwitching; }));
  for (const char* name : {"Register", "Modes", "Menu", "Store", "Game", "Splash"}) {
    t.step(5);
    delegate()->page(name);
    delegate()->page("Intro");  // lost: a switch is under way
    EXPECT_TRUE(t.until([&] { return !delegate()->pageSwitching; })) << name;
    EXPECT_EQ(delegate()->currentPageName, name);
  }
}

}  // namespace
