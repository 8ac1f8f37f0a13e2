// From the result on: the ways to another match, and home.
#include <algorithm>

#include "../online/OnlinePlay.h"
#include "social/profile/Api.h"
#include "ui/popups/PopupManager.h"

namespace {

struct WaysOut : OnlinePlay {
  WaysOut() : OnlinePlay({.pictures = false}) {}

  void endMatch() {
    runOutHostedClock();
    ASSERT_TRUE(resultComes());
  }
  void askForRematch() {
    tap("rematch");
    ASSERT_TRUE(comes([&] { return bob.times(command::rematchAsked); }));
  }
  static void closeTopPopup() { PopupManager::getInstance()->openStack().back()->close(); }
};

TEST_F(WaysOut, WhoCannotPayForARematchMayAskAgainWhenHeCan) {
  ASSERT_NO_FATAL_FAILURE(playBob({.stakeMatch = true, .prize = 200, .entryPrice = 100}));
  ASSERT_NO_FATAL_FAILURE(endMatch());
  auto& user = *UserSettings::getInstance();
  const int gold = user.getGold();
  user.setGold(99);
  tap("rematch");
  ASSERT_TRUE(sees("enough gold"));
  closeTopPopup();
  user.setGold(gold);
  ASSERT_NO_FATAL_FAILURE(askForRematch());
  EXPECT_FALSE(find("rematch"));
}

}  // namespace
