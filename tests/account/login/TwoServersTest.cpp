// A player goes to another server, and comes back.
#include "Restarts.h"
#include "account/AccountPlay.h"
#include "core/Commands.h"
#include "core/GameManager.h"
#include "core/RobotMatches.h"
#include "game/ending/RobotReportPost.h"
#include "net/servers/ServerManager.h"
#include "platform/SecureStore.h"
#include "rooms/hosted/RoomRules.h"

namespace {

struct TwoServers {
  FakeServer home, other;
  AccountPlay t{&home, {.pictures = false}};

  void look() {
    ServerManager::getInstance()->backToServerList();
    ASSERT_TRUE(t.arrivesOn(pages::Splash));
    ServerManager::getInstance()->chooseServer(other.address(), FakeServer::port);
  }
};

struct Trip {
  const char* name;
  std::function<void(TwoServers&)> make;
};
void PrintTo(const Trip& trip, std::ostream* out) { *out << trip.name; }

struct Elsewhere : testing::TestWithParam<Trip>, TwoServers {};
INSTANTIATE_TEST_SUITE_P(, Elsewhere,
                         testing::Values(Trip{"Looks", [](TwoServers& on) { on.look(); }},
                                         Trip{"PlaysOffline",
                                              [](TwoServers& on) {
                                                on.look();
                                                on.t.playOffline();
                                              }},
                                         Trip{"LogsIn", [](TwoServers& on) { on.t.logIn(on.other, "bob"); }},
                                         Trip{"HasTheSameName", [](TwoServers& on) { on.t.logIn(on.other, "ada"); }},
                                         Trip{"LogsOut", [](TwoServers& on) {
                                                on.t.logIn(on.other, "bob");
                                                GameManager::loggedOut();
                                                ASSERT_TRUE(on.t.arrivesOn(pages::Splash));
                                              }}));

TEST_P(Elsewhere, FindsNothingOfTheAccountAndCostsItNothing) {
  robotWinsInARow() = 4;
  RoomRules room({}, false);
  room.roomPassword = "sesame";
  storeRoomSettings(room, true);
  home.mute(command::matchResult);
  RobotReportPost::get().send({{"won", 1}}, {});
  ASSERT_TRUE(t.hears(command::matchResult));

  GetParam().make(*this);
  t.pass(5);
  EXPECT_EQ(robotWinsInARow(), 0);
  EXPECT_EQ(robotMatchReports().get(), "");
  EXPECT_EQ(storedRoomSettings().roomPassword, "");
  EXPECT_EQ(other.times(command::matchResult), 0);

  home.mute(command::matchResult, false);
  t.logIn(home);
  EXPECT_EQ(robotWinsInARow(), 4);
  EXPECT_EQ(storedRoomSettings().roomPassword, "sesame");
  EXPECT_TRUE(t.comes([] { return robotMatchReports().get().empty(); }));
  EXPECT_EQ(home.times(command::matchResult), 2);
}

TEST(OldDevice, KeepsTheRoomsPasswordForTheServerThatItWasChosenAt) {
  const Restarts game;
  game.run([&] {
    Play t(nullptr, game.device());
    platform::secretPut("playerRoomPassword", "sesame");
  });
  game.run([&] {
    Play t(nullptr, game.device());
    ServerManager::getInstance()->chooseServer("other.example", FakeServer::port);
    EXPECT_EQ(storedRoomSettings().roomPassword, "");
    storeRoomSettings(RoomRules({}, false), true);
    ServerManager::getInstance()->chooseServer(game.address, FakeServer::port);
    EXPECT_EQ(storedRoomSettings().roomPassword, "sesame");
  });
}

}  // namespace
