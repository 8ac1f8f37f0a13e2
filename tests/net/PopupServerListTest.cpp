#include "Startup.h"
#include "core/Stored.h"
#include "net/servers/PopupServerAddress.h"
#include "net/servers/ServerManager.h"

namespace {

TEST(ServerAddress, IsReadAsItIsTyped) {
  using Address = std::optional<std::pair<std::string, int>>;
  const std::pair<const char*, Address> cases[] = {{"1.2.3.4", {{"1.2.3.4", 1433}}},
                                                   {" 1.2.3.4 : 443 ", {{"1.2.3.4", 443}}},
                                                   {"localhost:443", {{"localhost", 443}}},
                                                   {"::1:443", {{"::1", 443}}},
                                                   {"fe80::1%eth0:443", {{"fe80::1%eth0", 443}}},
                                                   {":80", {}},
                                                   {"", {}},
                                                   {"1.2.3.4:", {}},
                                                   {"1.2.3.4:0", {}},
                                                   {"1.2.3.4:65536", {}},
                                                   {"1.2.3.4:99999999999999999999", {}},
                                                   {"1.2.3.4:-5", {}},
                                                   {"ws://1.2.3.4", {}},
                                                   {"1.2.3.4:14331.2.3.5:1433", {}},  // typed behind the old address
                                                   {"1.2.3.4:801.2.3.5", {}},
                                                   {"1.2.3.4:1433localhost", {}}};
  for (const auto& [typed, address] : cases) EXPECT_EQ(PopupServerAddress::read(typed), address) << typed;
}

TEST(ServerChoice, ScrollsAndTakesTheFirstTap) {
  FakeServer server;
  server.name = "00 A server with a name that is far too long for its row";
  for (int i = 2; i < 9; ++i) server.servers.push_back("127.0.0." + std::to_string(i) + ":9");  // none of them answers
  Startup t(server);
  ASSERT_TRUE(t.sees("00 A server"));
  t.awaitPopup();
  t.keepPicture("servers");
  auto* name = t.findText("00 A server");
  EXPECT_LT(name->toScreen({name->size().x, 0}).x, t.findText("Players")->toScreen({}).x);

  const Vec2 row = t.findText("127.0.0.3:9")->toScreen({});
  auto drag = [&](float way) {
    t.press(row);
    for (int i = 1; i <= 10; ++i) {
      t.drag(row + Vec2{0, way * float(i) / 10});
      t.step();
    }
    t.release();
    t.step(200);  // long enough for the list to be brought up to date, too
  };
  EXPECT_FALSE(t.findText("127.0.0.8:9"));
  drag(.4_h);
  EXPECT_TRUE(t.findText("127.0.0.8:9"));
  drag(-.4_h);
  EXPECT_NEAR(t.findText("127.0.0.3:9")->toScreen({}).y, row.y, 1);
  EXPECT_FALSE(ServerManager::getInstance()->serverChosen);

  t.tap(name);
  t.tap(row);
  EXPECT_TRUE(t.sees("Tap to play"));
  EXPECT_EQ(Stored<std::string>("serverHost").get(), server.address());
}

TEST(ServerChoice, OffersWhatThereIsWithoutAMasterServer) {
  FakeServer server;
  server.deaf = true;
  Startup t(server);
  ASSERT_TRUE(t.sees("Could not connect to the master server"));
  t.keepPicture("no-master");
  t.tap("IP:Port");
  ASSERT_TRUE(t.sees("Server Address"));
  for (bool asks : {false, true}) {  // the back key closes the popup, and then asks whether to leave
    t.back();
    t.step(20);
    EXPECT_EQ(t.findText("Exit Game") != nullptr, asks);
  }
  t.back();
  t.tap("Play Offline");
  ASSERT_TRUE(t.arrivesOn(pages::Modes));
  EXPECT_TRUE(delegate()->offline);
  t.open("Splash");
  EXPECT_FALSE(delegate()->offline);
}

}  // namespace
