#include <gtest/gtest.h>

#include "Play.h"
#include "app/AssetPreloadManager.h"
#include "core/Delegate.h"
#include "ui/popups/PopupManager.h"

namespace {

struct MatchLaunch : testing::Test {
  static MatchSetup room(const char* name) { return {.params = {{"iid", name}}, .stakeMatch = true, .roomType = 6}; }
  bool playing() {
    return game.until([&] { return d->pageState == pages::Game && !d->pageSwitching; }, 3);
  }
  Play game;
  Delegate* d = delegate();
};

}  // namespace

TEST_F(MatchLaunch, OpensTheLaterOfTwo) {
  launchMatch(room("first"), .2f);
  launchMatch(room("second"), .2f);
  EXPECT_EQ(PopupManager::getInstance()->openStack().size(), 1u);  // the overlay
  EXPECT_FALSE(d->match.stakeMatch);
  ASSERT_TRUE(playing());
  EXPECT_EQ(d->match.params["iid"], "second");
  EXPECT_EQ(d->pageParams["iid"], "second");
  game.open("Modes");
  EXPECT_FALSE(d->match.stakeMatch);
  EXPECT_EQ(d->match.roomType, 6);  // whose card the room list shows
  launchMatch(room("third"));
  EXPECT_TRUE(playing());
}

TEST_F(MatchLaunch, WaitsForAPageChangeAndEndsWithOne) {
  d->page("Menu", true);
  launchMatch(room("one"));
  ASSERT_TRUE(playing());
  game.open("Modes");
  launchMatch(room("two"), .2f);
  game.step(3);
  game.open("Store");
  game.step(60);
  EXPECT_EQ(d->pageState, pages::Store);
  d->gotoTutorial();
  EXPECT_TRUE(playing());
  EXPECT_TRUE(d->match.tutorialMatch);
}

TEST_F(MatchLaunch, PreloadsOneFileAfterTheOther) {
  auto* preload = AssetPreloadManager::getInstance();
  std::string done;
  preload->preloadAssets({}, [&] { done += "a"; });
  EXPECT_EQ(done, "a");
  preload->preloadAssets({"start.wav", "loading.png", "nothing-there.wav"}, [&] { done += "b"; });
  preload->preloadAssets({"start.wav", "nothing-there.png"}, [&] { done += "c"; });  // replaces the request before it
  game.step(30);
  EXPECT_EQ(done, "ac");
  preload->preloadAssets({"start.wav", "kick1.wav"}, [&] { done += "d"; });
  game.open("Menu");
  game.step(30);
  EXPECT_EQ(done, "ac");
  EXPECT_EQ(game.missing(), (std::vector<std::string>{"nothing-there.wav", "nothing-there.png"}));
}
