#include "net/servers/ServerManager.h"

#include <gtest/gtest.h>

#include "FakeServer.h"
#include "app/GameApp.h"
#include "core/Delegate.h"
#include "core/Signals.h"
#include "core/Words.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"
#include "standin/Lockstep.h"

namespace {

class ServerManagerThreads : public testing::Test {
 protected:
  ServerManagerThreads() { server.lockstep = false; }
  ~ServerManagerThreads() override { lobby.killSocket(); }  // the controller outlives the test
  GameApp game;
  engine::TestApp app{game, {.pictures = false}};
  FakeServer server;
  SocketTCP& lobby = *delegate()->mainSocket;
  ServerManager* manager = ServerManager::getInstance();
};

}  // namespace

TEST_F(ServerManagerThreads, ConnectsToTheChosenServerAndSaysSoAgain) {
  int connects = 0, putAside = 0;
  lobby.listenConnection(SocketTCP::Connected, [&] { ++connects; });
  engine::Alive alive;
  accountPutAside.connect(alive, [&] { ++putAside; });
  accountEnded.connect(alive, [] { ADD_FAILURE() << "he may come back"; });
  manager->chooseServer(server.address(), FakeServer::port);  // the one that is stored by default, so no account is put aside
  manager->getNewServer();
  ASSERT_TRUE(app.waitFor([&] { return connects == 1; }));
  manager->chooseServer(server.address(), FakeServer::port);
  manager->getNewServer();
  ASSERT_TRUE(app.waitFor([&] { return connects == 2; }));
  EXPECT_EQ(server.connects, 1);
  EXPECT_EQ(putAside, 0);
  manager->chooseServer(server.address(), 9);
  EXPECT_FALSE(lobby.connected());
  EXPECT_EQ(putAside, 1);
}

TEST_F(ServerManagerThreads, MakesAConnectionForWhoeverNeedsOne) {
  int ready = 0;
  manager->makeConnection([&] { ++ready; });
  EXPECT_TRUE(manager->connecting());
  ASSERT_TRUE(app.waitFor([&] { return ready == 1; }));
  EXPECT_FALSE(manager->connecting());
  manager->makeConnection([&] { ++ready; });
  EXPECT_EQ(ready, 2);
}

TEST_F(ServerManagerThreads, TellsThePlayerWithinHalfAMinuteThatThereIsNone) {
  manager->chooseServer(server.address(), 9);
  const double start = engine::seconds();
  manager->makeConnection([] { ADD_FAILURE() << "to whom?"; });
  while (!app.findText("Connection Error") && engine::seconds() < start + 40) {
    standin::awaitOtherThreads();
    app.step(1, .1f);
  }
  EXPECT_GT(engine::seconds(), start + 10);
  EXPECT_LT(engine::seconds(), start + 30);
  EXPECT_FALSE(manager->connecting());
}
