#include "net/ServerManager.h"

#include <gtest/gtest.h>

#include "FakeServer.h"
#include "core/Delegate.h"
#include "core/GameApp.h"
#include "core/Signals.h"
#include "core/Words.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"

namespace {

class ServerManagerThreads : public testing::Test {
 protected:
  ~ServerManagerThreads() override { lobby.killSocket(); }  // the controller outlives the test
  GameApp game;
  engine::TestApp app{game, {.pictures = false}};
  FakeServer server;
  SocketTCP& lobby = *delegate()->mainSocket;
  ServerManager* manager = ServerManager::getInstance();
};

}  // namespace

TEST_F(ServerManagerThreads, ConnectsToTheChosenServerAndSaysSoAgain) {
  int connects = 0, accounts = 0;
  lobby.listenConnection(SocketTCP::Connected, [&] { ++connects; });
  engine::Alive alive;
  accountEnded.connect(alive, [&] { ++accounts; });
  manager->chooseServer(server.address(), FakeServer::port);  // it is the first one anyway
  manager->getNewServer();
  ASSERT_TRUE(app.waitFor([&] { return connects == 1; }));
  manager->chooseServer(server.address(), FakeServer::port);
  manager->getNewServer();
  ASSERT_TRUE(app.waitFor([&] { return connects == 2; }));
  EXPECT_EQ(server.connects, 1);
  EXPECT_EQ(accounts, 0);
  manager->chooseServer(server.address(), 9);
  EXPECT_FALSE(lobby.connected());
  EXPECT_EQ(accounts, 1);
}

TEST_F(ServerManagerThreads, MakesAConnectionForWhoeverNeedsOne) {
  int ready = 0;
  manager->makeConnection([&] { ++ready; });
  EXPECT_TRUE(manager->connecting());
  ASSERT_TRUE(app.waitFor([&] { return ready == 1; }));
  EXPECT_FALSE(manager->connecting());
  manager->makeConnection([&] { ++ready; });
  EXPECT_EQ(ready, 2);

  lobby.killSocket();
  manager->makeConnection([&] { ++ready; });
  for (int i = 0; i < 10; ++i) {
    EXPECT_FALSE(app.findText("Connection Error"));
    lobby.triggerEventConnection(SocketTCP::CouldNotConnect);
    app.step(2);
  }
  EXPECT_TRUE(app.until([&] { return app.findText("Connection Error"); }));
  EXPECT_FALSE(manager->connecting());
  EXPECT_EQ(ready, 2);
}
