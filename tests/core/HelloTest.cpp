#include <gtest/gtest.h>

#include "app/GameApp.h"
#include "core/AudioManager.h"
#include "core/Page.h"
#include "engine/Testing.h"
#include "ui/Make.h"

// The first screen that ARCHITECTURE.md shows, so that it stays true.
struct Hello : Page {
  void build() override {
    cover(content()->add<Sprite>("page/splash/bgBlue.jpg"));
    auto* title = addText(content(), {.at = {0, .2_h}}, tr("Welcome"), look(.1_h, ink::gold));
    addButton(content(), {.at = {0, -.2_h}, .height = .16_h}, "button/green-150x50.png", tr("Play"), [title] {
      sound("start.wav");
      title->run(engine::scaleTo(1.5f, .3f));
    });
  }
};

TEST(Hello, GrowsWhenTapped) {
  GameApp app;
  engine::TestApp t(app);
  engine::showPage(engine::make<Hello>());
  ASSERT_TRUE(t.until([&] { return t.findText("Play"); }));
  t.tap(t.findText("Play"));
  t.step(30);
  EXPECT_GT(t.findText("Welcome")->scale().x, 1.4f);
}
