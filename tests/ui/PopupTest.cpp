#include "Stage.h"
#include "ui/Dialogs.h"
#include "ui/Make.h"
#include "ui/PopupManager.h"

namespace {

struct Popups : Stage {
  PopupManager& manager = *PopupManager::getInstance();
};

TEST_F(Popups, AnAlertStandsBeforeThePageUntilItIsAnswered) {
  int taps = 0;
  addButton(content(), {.height = .1_h, .name = "page button"}, "button/close.png", [&] { ++taps; });
  t.tap(t.find("page button"));
  EXPECT_EQ(taps, 1);
  int closed = 0;
  auto* alert = DialogSimpleAlert::show("Connection Lost", "The connection to the server was lost.", [&] { ++closed; });
  t.step(20);
  EXPECT_TRUE(t.findText("was lost"));
  EXPECT_EQ(alert->popup->priority, -14);
  t.tap(engine::frame() / 2);  // where the page's button lies
  EXPECT_EQ(taps, 1);
  t.tap(t.findText("Okay"));
  EXPECT_FALSE(t.findText("was lost"));
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(manager.openStack().empty());
}

}  // namespace
