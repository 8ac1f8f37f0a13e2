#include "Monkey.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "Play.h"
#include "core/Busy.h"
#include "ui/Dialogs.h"

namespace {

struct Trap : PopupBase {
  void setUp() { popup->closableByBackKey = false; }
  void build() override { dialogBody(this, "No way out", {}); }
};

}  // namespace

TEST(Monkey, FindsItsWayHomeFromTheWholeGame) {
  FakeServer server;
  server.world.seed();
  Play game(&server, {.pictures = false});
  letMonkeyLoose(game, {.server = &server, .moves = 300});
}

TEST(Monkey, NoticesAnOverlayThatStaysAndADialogWithoutExit) {
  Play game(nullptr, {.pictures = false});
  Busy forEver(0);
  EXPECT_NONFATAL_FAILURE(letMonkeyLoose(game, {.moves = 0}), "overlay stays");
  forEver.end();
  openPopup<Trap>();
  EXPECT_NONFATAL_FAILURE(letMonkeyLoose(game, {.moves = 0}), "No way leads home from Modes > Trap");
}
