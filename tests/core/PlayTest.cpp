#include "Play.h"

#include <gtest/gtest.h>

#include "core/Delegate.h"
#include "net/SocketTCP.h"
#include "ui/popups/Dialogs.h"

TEST(Play, BeginsOnTheHomePage) {
  Play game;
  EXPECT_TRUE(delegate()->offline);
  EXPECT_TRUE(game.find("podium"));
}

TEST(PlayThreads, LogsInAtAServer) {
  FakeServer server;
  Play game(&server);
  EXPECT_TRUE(delegate()->mainSocket->connected());
  EXPECT_EQ(server.times(100), 1);
  EXPECT_TRUE(game.comes([&] { return server.times(201) == 2; }));  // the home page joins once more
}

TEST(PlayThreads, LogsInFromATitleThatWasLeft) {
  FakeServer server;
  Play game(&server);
  game.open("Splash");
  game.logIn(server);
  EXPECT_EQ(server.times(100), 2);
}

TEST(Play, AnswersADialogThatStillSpringsOpen) {
  Play game;
  int answers = 0;
  confirm({.title = "Leave", .message = "Really?"}, [&] { ++answers; });
  game.dismiss("Really?", "Yes");
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(game.popups(), 0u);
}

struct PlayAbroad : testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(, PlayAbroad, testing::Values("de", "ar"), [](auto& language) { return language.param; });

TEST_P(PlayAbroad, SeesTheEnglishWordsAlsoAroundANumber) {
  Play game(nullptr, {.language = GetParam()});
  DialogSimpleAlert::show(tr("Info"), tr("Win %d matches in total", 12));
  EXPECT_TRUE(game.sees("Win 12 matches in total", 3));
  EXPECT_FALSE(game.sees("Win 13 matches in total", 1));
  game.tap("Okay");
}
