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
