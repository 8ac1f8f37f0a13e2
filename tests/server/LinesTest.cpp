// The stand-in as games meet it: over connections of their own.
#include <gtest/gtest.h>

#include <atomic>
#include <map>
#include <optional>
#include <thread>

#include "Play.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"
#include "engine/Files.h"
#include "match/MatchHost.h"
#include "match/Wire.h"
#include "net/SocketTCP.h"
#include "standin/Lockstep.h"
#include "standin/MatchCommands.h"
#include "standin/Matches.h"

namespace {

using standin::Line;
namespace say = standin::say;

// One game's connections, without its screens.
struct Client : ConnectionHost, MatchReceiver {
  Client(engine::TestApp& t, std::string name) : t(t), name(std::move(name)) {
    lobby.init(true);
    field.init(false);
    enterMatch(*this);
    for (SocketTCP* via : {&lobby, &field})
      for (int command : {102, 305, 5515, 5504, 5508, 5506})
        onPush(alive, command, [this, command](const Reply& push) { pushed[command] = push.whole; },
               {.raw = command == say::allConnected || command == say::everyoneReady, .via = via});
  }
  ~Client() { leaveMatch(*this); }
  std::string lobbyId() const override { return "the-lobby"; }
  std::string matchId() const override { return "the-game"; }
  void matchPacketReceived(int command, const char*, int) override { snapshots += command == match::datagram::snapshot; }
  void latencyCheckReceivedFromUDP(const char*, int) override {}
  void matchSocketLostConnection() override {}
  void matchSocketReconnected() override {}

  Reply answerTo(SocketTCP& via, int command, const Body& body = {}, bool secret = false) {
    auto answer = std::make_shared<std::optional<Reply>>();
    ask(alive, command, body, [answer](const Reply& reply) { *answer = reply; }, {.secret = secret, .anyStatus = true, .via = &via});
    EXPECT_TRUE(comes(t, [&] { return answer->has_value(); })) << command;
    return answer->value_or(Reply{});
  }
  void connect(SocketTCP& via, const std::string& address) {
    via.connectSocket(address, FakeServer::port);
    ASSERT_TRUE(comes(t, [&] { return via.connected(); }));
  }
  void logIn(SocketTCP& via, const std::string& address) {
    connect(via, address);
    ASSERT_TRUE(answerTo(via, 100, {{"username", name}, {"password", "secret"}}, true).ok);
  }
  void enter(FakeServer& server) {
    logIn(lobby, server.address());
    ASSERT_TRUE(answerTo(lobby, 201, {{"iid", lobbyId()}}).ok);
  }
  bool gets(int command) {
    return comes(t, [&] { return pushed.contains(command); });
  }

  engine::TestApp& t;
  std::string name;
  std::atomic<int> snapshots = 0;
  SocketTCP lobby{*this}, field{*this};
  std::map<int, Json> pushed;
  engine::Alive alive;
};

struct StandInThreads : testing::Test {
  engine::TestApp t{engine::TestApp::Options{.pictures = false}};
  FakeServer server;
  Client ada{t, "ada"}, bob{t, "bob"};
};

}  // namespace

TEST_F(StandInThreads, PairsTwoClientsWhoKeepPlayerAndMatchOverAResume) {
  server.matches().rules = match::Rules{.skills = {}, .waitUs = 0, .countdownUs = 0};
  server.matches().searchPatience = 1000;
  for (Client* client : {&ada, &bob}) {
    client->enter(server);
    tell(say::search, {{"active", true}}, {.via = &client->lobby});
  }
  ASSERT_TRUE(ada.gets(say::matchFound) && bob.gets(say::matchFound));
  const Json found = ada.pushed[say::matchFound];
  EXPECT_EQ(bob.pushed[say::matchFound].text("iid"), found.text("iid"));
  EXPECT_NE(found.text("server.ip"), server.address());

  for (Client* client : {&ada, &bob}) {
    client->logIn(client->field, found.text("server.ip"));
    ASSERT_TRUE(client->answerTo(client->field, say::joinMatch, {{"id", client->matchId()}, {"iid", found.text("iid")}}).ok);
  }
  for (Client* client : {&ada, &bob}) {
    ASSERT_TRUE(client->gets(say::allConnected));
    tell(say::ready, {{"ready", true}}, {.via = &client->field});
  }
  ASSERT_TRUE(ada.gets(say::settings) && bob.gets(say::settings));

  // Only Bob's match line breaks, then every line.
  server.drop({.player = "bob", .line = Line::Match});
  EXPECT_EQ(server.lines(), 3);
  ASSERT_TRUE(comes(t, [&] { return server.times(10) == 1 && bob.field.connected(); }));
  server.drop();
  ASSERT_TRUE(comes(t, [&] { return server.times(10) == 5; }));
  for (Client* client : {&ada, &bob}) {
    EXPECT_EQ(client->answerTo(client->lobby, 5601).result.text("user.username"), client->name);
    for (const Json& user : client->answerTo(client->field, say::users).whole.array("users"))
      EXPECT_EQ(user.flag("me"), user.number("id") == server.player(client->name).id);
    const int before = client->snapshots;
    EXPECT_TRUE(comes(t, [&] { return client->snapshots > before + 5; }));
  }

  // A player whose line is down gets the result after the resume.
  server.drop({.player = "ada", .line = Line::Match});
  EXPECT_TRUE(bob.answerTo(bob.field, say::leaveMatch).ok);
  ASSERT_TRUE(ada.gets(say::result));
  EXPECT_EQ(ada.pushed[say::result].text("type"), "PlayerDisconnected");
  EXPECT_EQ(server.player("ada").wins, 1);
  EXPECT_EQ(server.player("bob").losses, 1);
}

TEST_F(StandInThreads, ShowsAWatcherTheMatchOfTwoResidents) {
  server.world.seed();
  const auto residents = server.world.residents();
  const standin::Match& match = server.matches().make({.players = {residents[0]->id, residents[2]->id}});
  ASSERT_EQ(server.matches().running().size(), 1u);
  ada.logIn(ada.field, server.world.matchAddress);
  ASSERT_TRUE(ada.answerTo(ada.field, say::joinMatch, {{"id", ada.matchId()}, {"iid", match.iid}}).ok);
  ASSERT_TRUE(ada.gets(say::allConnected));
  tell(say::ready, {{"ready", true}}, {.via = &ada.field});
  ASSERT_TRUE(ada.gets(say::settings));
  EXPECT_TRUE(comes(t, [&] { return ada.snapshots > 5; }));
  EXPECT_EQ(match.watching(), 1);
  ada.field.killSocket();
  EXPECT_TRUE(comes(t, [&] { return match.watching() == 0; }));
  EXPECT_TRUE(t.until([&] { return match.score(0) + match.score(1) > 0; }, 90));
}

TEST_F(StandInThreads, SignsUpAndKnowsWhoAsks) {
  ada.connect(ada.lobby, server.address());
  EXPECT_FALSE(ada.answerTo(ada.lobby, 5601).ok);
  const Json account = ada.answerTo(ada.lobby, 101, {{"username", "eve"}}, true).whole;
  EXPECT_EQ(ada.answerTo(ada.lobby, 100, {{"username", "eve"}, {"password", "x"}}, true).error, "Wrong password.");
  const Body login{{"username", "eve"}, {"password", account.text("password")}};
  EXPECT_TRUE(ada.answerTo(ada.lobby, 100, login, true).ok);

  // The chat's login finds the same player, and sends nobody away.
  bob.connect(bob.field, server.address());
  EXPECT_TRUE(bob.answerTo(bob.field, 100, {{"userid", server.player("eve").idText()}}, true).ok);
  EXPECT_EQ(server.world.players.size(), 1u);
  EXPECT_EQ(server.world.peersOf(server.player("eve"), Line::Chat).size(), 1u);
  EXPECT_TRUE(ada.answerTo(ada.lobby, 5601).ok);

  bob.connect(bob.lobby, server.address());
  EXPECT_TRUE(bob.answerTo(bob.lobby, 100, login, true).ok);
  EXPECT_TRUE(ada.gets(102));
}

TEST_F(StandInThreads, AimsAFaultAtOnePlayer) {
  ada.enter(server);
  bob.enter(server);
  server.delay(5601, 5, {.player = "bob"});
  const double start = engine::seconds();
  ada.answerTo(ada.lobby, 5601);
  EXPECT_LT(engine::seconds() - start, 5);
  bob.answerTo(bob.lobby, 5601);
  EXPECT_GE(engine::seconds() - start, 5);
}

TEST(StandIn, BringsTheDemonstrationsAccountsHome) {
  FakeServer server;
  server.world.seed();
  Play game(server, "bob", {.pictures = false});
  EXPECT_EQ(UserSettings::getInstance()->getGold(), server.player("bob").money().gold);
  EXPECT_FALSE(delegate()->randomMatchmaking);
}

TEST(StandIn, TellsTheFailedTestOfAThreadThatNeverRests) {
  engine::TestApp t;
  std::atomic<bool> over = false;
  std::thread restless([&] {
    while (!over)
      ;
  });
  standin::awaitOtherThreads();
  over = true;
  restless.join();
  const std::string trace = engine::saveFolder() + "/trace";
  engine::TestApp::leaveTrace(trace);
  EXPECT_NE(engine::readPath(trace + ".log").find("a thread does not rest"), std::string::npos);
}
