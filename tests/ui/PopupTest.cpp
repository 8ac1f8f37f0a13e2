#include <gtest/gtest.h>

#include "core/Page.h"
#include "engine/Files.h"
#include "engine/Testing.h"
#include "ui/Dialogs.h"
#include "ui/Make.h"
#include "ui/PopupManager.h"

namespace {

struct Blank : Page {
  void build() override {
    addButton(content(), {.height = .1_h, .name = "page button"}, "button/close.png", [this] { ++taps; });
  }
  void onBack() override { ++backs; }
  int taps = 0, backs = 0;
};

struct Popups : testing::Test, engine::App {
  bool onStart() override {
    engine::searchPaths({"", "texture", "audio", "particle"});
    engine::pictureScale(2);
    engine::showPage(engine::make<Blank>());
    return true;
  }
  engine::TestApp t{*this};
  Blank& page() { return *static_cast<Blank*>(engine::page()); }
  PopupManager& manager = *PopupManager::getInstance();
};

TEST_F(Popups, AnAlertStandsBeforeThePageUntilItIsAnswered) {
  t.step(3);
  t.tap(t.find("page button"));
  EXPECT_EQ(page().taps, 1);
  int closed = 0;
  auto* alert = DialogSimpleAlert::show("Connection Lost", "The connection to the server was lost.", [&] { ++closed; });
  t.step(20);
  EXPECT_TRUE(t.findText("was lost"));
  EXPECT_EQ(alert->popup->priority, -14);
  t.png("/tmp/alert.png");
  t.tap(engine::frame() / 2);  // where the page's button lies
  EXPECT_EQ(page().taps, 1);
  t.tap(t.findText("Okay"));
  EXPECT_FALSE(t.findText("was lost"));
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(manager.openStack().empty());
}

}  // namespace
