#include <gtest/gtest.h>

#include <atomic>
#include <map>
#include <optional>

#include "FakeServer.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/GameApp.h"
#include "core/UserSettings.h"
#include "engine/Testing.h"
#include "match/Wire.h"
#include "net/ServerManager.h"
#include "net/SocketTCP.h"

namespace {

class StandInThreads : public testing::Test {
 protected:
  ~StandInThreads() override { delegate()->mainSocket->killSocket(); }  // the controller outlives the test
  void connect() {
    bool connected = false;
    ServerManager::getInstance()->makeConnection([&] { connected = true; });
    ASSERT_TRUE(app.waitFor([&] { return connected; }));
  }
  Reply answerTo(int command, const Body& body = {}, AskRules rules = {}) {
    std::optional<Reply> answer;
    ask(
        ::app, command, body, [&](const Reply& reply) { answer = reply; }, rules);
    EXPECT_TRUE(app.waitFor([&] { return answer.has_value(); })) << command;
    return answer.value_or(Reply{});
  }
  GameApp game;
  engine::TestApp app{game, {.pictures = false}};
  FakeServer server;
  engine::Alive alive;
};

}  // namespace

TEST_F(StandInThreads, LetsAPlayerSignUpLogInAndStart) {
  connect();
  Json account = answerTo(101, {{"username", "ada"}}, {.secret = true}).whole;
  EXPECT_EQ(account.text("username"), "ada");
  Body login{{"username", "ada"}, {"password", account.text("password")}, {"lobby", "app"}};
  EXPECT_EQ(answerTo(100, {{"username", "ada"}, {"password", "x"}}, {.secret = true}).error, "Wrong password.");
  EXPECT_TRUE(answerTo(100, login, {.secret = true}).ok);
  for (int command : {106, 6100, 150, 7643, 7203, 5001, 8003, 6021, 7510})
    EXPECT_TRUE(answerTo(command, {}, {.joinLobby = true}).ok) << command;
  tell(5602, {{"headId", 7}});
  Json profile = answerTo(5601).result;
  EXPECT_EQ(profile.text("user.username"), "ada");
  EXPECT_EQ(profile.number("preferences.headid"), 7);
  EXPECT_EQ(answerTo(5613, {}, {.raw = true}).bytes.size(), 4u);
}

// The true start-up, with all that it fetches on the way.
TEST_F(StandInThreads, BringsAPlayerHome) {
  ASSERT_TRUE(app.until([] { return delegate()->pageState == pages::Splash && !delegate()->pageSwitching; }));
  ServerManager::getInstance()->chooseServer(server.address(), FakeServer::port);
  UserSettings::getInstance()->setLoggedIn(true, "ada", "rope-and-ladder");
  delegate()->page("Splash");
  ASSERT_TRUE(app.waitFor([&] { return app.findText("Tap to play"); }));
  app.tap(app.findText("Tap to play"));
  ASSERT_TRUE(app.waitFor([] { return delegate()->pageState == pages::Modes; }, 30));
  EXPECT_EQ(UserSettings::getInstance()->getGold(), 5000);
}

TEST_F(StandInThreads, FindsAnOpponentAndRulesTheMatch) {
  struct Page : MatchReceiver {
    void matchPacketReceived(int command, const char* payload, int length) override {
      match::Snapshot snapshot;
      if (command == match::datagram::snapshot && match::readSnapshot({payload, size_t(length)}, snapshot)) ++snapshots;
    }
    void latencyCheckReceivedFromUDP(const char*, int) override {}
    void matchSocketLostConnection() override {}
    void matchSocketReconnected() override {}
    std::atomic<int> snapshots = 0;
  } page;
  ConnectionHost::get().enterMatch(page);
  connect();
  answerTo(100, {{"username", "ada"}, {"password", "x"}}, {.secret = true});
  std::map<int, Json> pushed;
  for (int command : {305, 5515, 5504, 5508, 5506})
    onPush(alive, command, [&, command](const Reply& push) { pushed[command] = push.whole; }, {.raw = command == 5515 || command == 5504});
  auto comes = [&](int command) { return app.waitFor([&] { return pushed.contains(command); }); };

  match::Rules rules;
  rules.length = 2;
  rules.waitUs = rules.countdownUs = 0;
  auto& host = server.host(rules);
  tell(300, {{"active", true}, {"offlineMode", false}});
  ASSERT_TRUE(comes(305));
  EXPECT_EQ(pushed[305].text("server.ip"), server.address());
  answerTo(203, {{"id", delegate()->matchInstanceId}, {"iid", pushed[305].text("iid")}});
  ASSERT_TRUE(comes(5515));
  auto users = answerTo(5505, {}, {.anyStatus = true}).whole.array("users");
  ASSERT_EQ(users.size(), 2u);
  EXPECT_EQ(answerTo(5603, {{"id", users[1].text("id")}}).result.text("user.username"), "rival");
  ASSERT_TRUE(app.waitFor([&] { return delegate()->mainSocket->udpReady(); }));
  tell(5503, {{"ready", true}});
  ASSERT_TRUE(comes(5504) && comes(5508));
  EXPECT_EQ(pushed[5508].number("sim.length"), 2);
  ASSERT_TRUE(app.waitFor([&] { return page.snapshots > 10; }));
  host.state.players[1].score = 3;
  ASSERT_TRUE(comes(5506));
  EXPECT_EQ(pushed[5506].number("won"), 2);
  ConnectionHost::get().leaveMatch(page);
}
