#include "WayHome.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "Play.h"
#include "core/Busy.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

namespace {

struct Trap : PopupBase {
  void setUp() { popup->closableByBackKey = false; }
  void build() override { dialogBody(this, "No way out", {}); }
};

// Only its last button leads out, and only if its question is answered with yes.
struct Maze : PopupBase {
  void setUp() { popup->closableByBackKey = false; }
  void build() override {
    for (int i = 0; i < 8; ++i)
      addButton(content(), {.at = {.1_w * float(i - 4), .3_h}, .height = .05_h}, "button/green-150x50.png", "Info",
                [] { DialogSimpleAlert::show("Info", "Not here"); });
    addButton(content(), {.at = {0, -.4_h}, .height = .05_h}, "button/green-150x50.png", "Leave",
              [this] { confirm({.title = "Leave", .message = "Really?"}, guard(alive, [this] { close(); })); });
  }
};

}  // namespace

TEST(WayHome, IsFoundBehindManyButtonsAndAQuestion) {
  Play game(nullptr, {.pictures = false});
  openPopup<Maze>();
  findWayHome(game);
}

TEST(WayHome, NoticesAnOverlayThatStaysAndADialogWithoutExit) {
  Play game(nullptr, {.pictures = false});
  Busy forEver(0);
  EXPECT_NONFATAL_FAILURE(findWayHome(game), "overlay stays");
  forEver.end();
  openPopup<Trap>();
  EXPECT_NONFATAL_FAILURE(findWayHome(game), "No way leads home from Modes > Trap");
}
