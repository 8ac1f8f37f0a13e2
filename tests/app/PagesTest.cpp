#include <gtest/gtest.h>

#include "Play.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Busy.h"
#include "core/Delegate.h"
#include "core/Page.h"
#include "engine/Keys.h"
#include "net/SocketTCP.h"
#include "platform/Activity.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/PopupManager.h"

namespace {

struct Pages : testing::Test {
  Play game;
  Delegate* d = delegate();
};

bool isBusy() { return !PopupManager::getInstance()->openStack().empty(); }

std::vector<std::string> reported() {
  std::vector<std::string> names;
  for (const auto& call : platform::activity().calls)
    if (call.name == "reportGAIPageView") names.push_back(std::get<std::string>(call.args[0]));
  return names;
}

}  // namespace

TEST_F(Pages, DropWhatBelongedToTheOldOne) {
  engine::Node* old = engine::page();
  engine::Alive::Token page = old->alive;
  int timers = 0, pushes = 0, answers = 0;
  engine::after(page, .1f, [&] { ++timers; });
  ask(page, 7510, {}, [&](const Reply&) { ++answers; });
  d->mainSocket->listen(4711, [&](int, const char*) { ++pushes; });
  d->mainSocket->listen(4711, "System", [&](int, const char*) { pushes += 10; });
  Busy busy;
  DialogSimpleAlert::show("Old", "news");
  d->storeNeedsRefresh = d->justResumed = true;
  ASSERT_TRUE(game.findText("news"));

  game.open("Menu");
  EXPECT_FALSE(isBusy());
  EXPECT_FALSE(page);
  EXPECT_FALSE(d->storeNeedsRefresh || d->justResumed);
  std::vector<char> body{'{', '}'};
  d->mainSocket->readInTCP(4711, 0, &body);
  game.step(30);
  EXPECT_EQ(pushes, 10);
  EXPECT_EQ(timers + answers, 0);
  EXPECT_EQ(d->previousPageState, pages::Modes);

  // The `Busy` that held the old overlay doesn't hold the new one.
  {
    Busy next;
    EXPECT_TRUE(isBusy());
  }
  EXPECT_FALSE(isBusy());
}

TEST_F(Pages, RefuseASwitchedOffStoreAndASecondSwitch) {
  d->features["store"] = false;
  d->page("Store");
  EXPECT_FALSE(d->pageSwitching);
  d->page("Nowhere");
  EXPECT_FALSE(d->pageSwitching);
  d->page("Menu", true);
  d->page("Splash");
  game.step(30);
  EXPECT_EQ(d->currentPageName, "Menu");
  d->gotoCurrentGameModeScene(false);
  EXPECT_EQ(d->pageState, pages::Menu);
  game.step(2);
  game.open("Modes");
  EXPECT_EQ(d->lastGameMode, 0);
}

TEST_F(Pages, JoinTheLobbyAnewOnlyWhereItWasLeft) {
  struct {
    int from, to;
    bool joins;
  } ways[] = {{pages::Modes, pages::Menu, false},     {pages::Game, pages::Menu, true},   {pages::Splash, pages::Modes, false},
              {pages::Splash, pages::Register, true}, {pages::Store, pages::Modes, true}, {pages::Modes, pages::Splash, true}};
  for (auto [from, to, joins] : ways) {
    d->previousPageState = from;
    d->pageState = to;
    EXPECT_EQ(d->hasNeedToConnectLobby(), joins) << from << " to " << to;
  }
}

TEST_F(Pages, TellTheirNamesByTheMatch) {
  platform::activity().calls.clear();
  const std::pair<MatchSetup, const char*> matches[] = {{{.roomType = leagueId::team}, "Team League"},
                                                        {{.specialRoomMatch = true}, "Special"},
                                                        {{.cupMatch = true, .roomType = leagueId::team}, "Cup"},
                                                        {{.multiplayerMatch = true, .roomType = leagueId::team}, "Multiplayer"},
                                                        {{}, "Season"}};
  std::vector<std::string> expected;
  for (const auto& [match, name] : matches) {
    expected.push_back(name);
    launchMatch(match);
    ASSERT_TRUE(game.until([&] { return reported().size() == expected.size() && !d->pageSwitching; }));
  }
  game.open("Modes");
  expected.push_back("New Menu");
  EXPECT_EQ(reported(), expected);
}

TEST_F(Pages, AskBeforeTheyEndTheGame) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // a plain fork may inherit a lock from the thread that decodes pictures
  game.key(engine::keycode::back, true);
  game.step(10);
  ASSERT_TRUE(game.findText("Do you want to exit the game?"));
  game.tap(game.findText("No"));
  EXPECT_FALSE(game.findText("Do you want to exit the game?"));
  d->showExitDialog();
  game.step(10);
  EXPECT_EXIT(game.tap(game.findText("Yes")), testing::ExitedWithCode(0), "");
}

TEST_F(Pages, MakeRoomForTheKeyboard) {
  auto height = [] { return Page::current()->root()->pos().y; };
  d->keyboardOpened(720);
  game.step(10);
  EXPECT_EQ(height(), 360);
  EXPECT_TRUE(d->keyboardOpen);
  d->keyboardOpened(200);
  game.step(10);
  EXPECT_EQ(height(), 620);
  d->keyboardDismissed();
  game.step(3);
  d->keyboardDismissed();  // once more on the way down
  game.step(10);
  EXPECT_EQ(height(), 360);
  EXPECT_FALSE(d->keyboardOpen || d->keyboardClosing);
}
