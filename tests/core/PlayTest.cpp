#include "Play.h"

#include <gtest/gtest.h>

#include "core/Delegate.h"
#include "net/SocketTCP.h"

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
