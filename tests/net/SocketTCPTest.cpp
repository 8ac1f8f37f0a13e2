#include "net/SocketTCP.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "FakeServer.h"
#include "TestController.h"
#include "engine/Testing.h"
#include "standin/Lockstep.h"

namespace {

// A lobby connection to a server of its own.
class ConnectionThreads : public testing::Test {
 protected:
  ConnectionThreads() {
    server.lockstep = false;
    controller.lobby = &socket;
    socket.init(true);
    for (int event : {0, 1, 2}) socket.listenConnection(event, "System", [this, event] { events.push_back(event); });
  }
  void connect() {
    socket.connectSocket(server.address(), FakeServer::port);
    ASSERT_TRUE(app.waitFor([&] { return socket.connected(); }));
  }
  void join() {
    connect();
    bool joined = false;
    socket.connectToLobby([&] { joined = true; });
    ASSERT_TRUE(app.waitFor([&] { return joined; }));
  }
  // Lets time pass, faster than in reality.
  void pass(double seconds, const std::function<void()>& each = {}) {
    for (const double end = engine::seconds() + seconds; engine::seconds() < end;) {
      engine::fire(each);
      standin::awaitOtherThreads();
      app.step(1, .1f);
    }
  }
  void ask(int id, bool once = false) {
    socket.request({.id = id,
                    .body = "{}",
                    .once = once,
                    .limit = 5,
                    .reply = [this, id](int, const char*) { engine::post([this, id] { answered.push_back(id); }); },
                    .onSilence = [this, id] { engine::post([this, id] { silent.push_back(id); }); }});
  }

  EmptyApp program;
  engine::TestApp app{program, {.pictures = false}};
  FakeServer server;
  TestController controller;
  SocketTCP socket{controller};
  std::vector<int> events, answered, silent;
};

}  // namespace

TEST_F(ConnectionThreads, GreetsRegistersAndAnswers) {
  connect();
  ask(5601);
  ASSERT_TRUE(app.waitFor([&] { return !answered.empty(); }));
  EXPECT_EQ(server.heard, (std::vector{0, 5, 5601}));
  EXPECT_EQ(events, std::vector{0});
  EXPECT_TRUE(app.waitFor([&] { return socket.udpReady(); }));
}

TEST_F(ConnectionThreads, HasTheLastWord) {
  connect();
  socket.cmd(103);
  socket.killSocket();
  EXPECT_TRUE(app.waitFor([&] { return server.times(103) == 1; }));
}

// What a player on a phone can rely on: nothing is lost, nothing is done twice, and no message bothers him.
TEST_F(ConnectionThreads, SendsExactlyTheUnansweredAgainAfterAResume) {
  join();
  server.mute(5601);
  server.mute(6101);
  ask(7510);
  ASSERT_TRUE(app.waitFor([&] { return answered.size() == 1; }));
  ask(5601);
  ask(6101, true);  // spends money
  ASSERT_TRUE(app.waitFor([&] { return server.times(6101) == 1; }));
  server.heard.clear();
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return socket.reconnecting(); }));
  ask(7000);  // meanwhile
  ask(6102, true);
  server.mute(5601, false);
  ASSERT_TRUE(app.waitFor([&] { return answered.size() == 4; }));
  EXPECT_EQ(server.heard, (std::vector{10, 201, 5601, 7000, 6102}));
  EXPECT_EQ(events, std::vector{0});
  EXPECT_EQ(silent, std::vector{6101});
}

TEST_F(ConnectionThreads, TellsTheListenersWhenNothingCanBeResumed) {
  connect();  // without a join there is nothing to come back to
  ask(5601);
  server.mute(5601);
  ASSERT_TRUE(app.waitFor([&] { return server.times(5601) == 1; }));
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return events.size() == 2; }));
  EXPECT_EQ(events, (std::vector{0, 2}));
  ASSERT_TRUE(app.waitFor([&] { return !silent.empty(); }));

  join();
  server.forgetSessions();
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return events.size() == 4; }));
  EXPECT_EQ(events, (std::vector{0, 2, 0, 2}));
  EXPECT_FALSE(socket.connecting());

  ask(5601);  // there is no line to send it on
  app.step(2);
  EXPECT_EQ(silent.size(), 2u);
}

TEST_F(ConnectionThreads, EndsWhenTheServerRefusesTheSameJoinAgain) {
  join();
  server.answer(201, [](const Json&) { return R"({"status":"error"})"; });
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return events.size() == 2; }));
  EXPECT_EQ(events, (std::vector{0, 2}));
}

TEST_F(ConnectionThreads, JoinsAgainWhileTheServerIsBusy) {
  join();
  const std::string busy = R"({"status":"error","error":"Server is BUSY"})";
  std::string answer = busy;
  server.answer(201, [&](const Json&) { return answer; });
  server.drop();
  pass(5);
  EXPECT_EQ(server.times(201), 3);
  answer = R"({"status":"ok"})";
  pass(5);
  EXPECT_EQ(server.times(201), 4);
  EXPECT_TRUE(socket.connected());
  EXPECT_EQ(events, std::vector{0});

  answer = busy;
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return server.times(201) == 5; }));
  pass(1);
  connect();  // a new session, which has joined nothing
  pass(5);
  EXPECT_EQ(server.times(201), 5);
}

TEST_F(ConnectionThreads, LeavesAMatchAloneThatWasJoinedWhileTheLobbyWasBusy) {
  join();
  server.answer(201, [](const Json&) { return R"({"status":"error","error":"Server is busy"})"; });
  server.answer(203, [](const Json&) { return R"({"status":"ok"})"; });
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return server.times(201) == 2; }));
  controller.match = &socket;
  socket.cmdJSON(203, R"({"id":"the-match"})");
  pass(5);
  EXPECT_EQ(server.times(201), 2);

  server.drop();  // now it is the match that is joined again
  ASSERT_TRUE(app.waitFor([&] { return server.times(201) == 3; }));
  pass(5);
  EXPECT_GT(server.times(201), 3);
}

TEST_F(ConnectionThreads, DoesNotComeBackWhileTheUserChoosesAServer) {
  join();
  controller.splash = true;
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return events.size() == 2; }));
  EXPECT_EQ(server.connects, 1);
}

TEST_F(ConnectionThreads, FailsAfterThreeAttempts) {
  socket.connectSocket(server.address(), 9);
  EXPECT_TRUE(socket.connecting());
  ASSERT_TRUE(app.waitFor([&] { return !events.empty(); }));
  EXPECT_EQ(events, std::vector{1});
  EXPECT_FALSE(socket.connecting());
}

TEST_F(ConnectionThreads, KeepsTryingWhileTheServerHangsUpBeforeAWord) {
  server.refusing = true;
  socket.connectSocket(server.address(), FakeServer::port);
  ASSERT_TRUE(app.waitFor([&] { return server.connects == 2; }));
  server.refusing = false;
  ASSERT_TRUE(app.waitFor([&] { return socket.connected(); }));
  EXPECT_EQ(server.connects, 3);
  EXPECT_EQ(events, std::vector{0});
}

TEST_F(ConnectionThreads, SaysSoWhenNoSessionComesAbout) {
  auto fails = [&](const char* how) {
    events.clear();
    socket.connectSocket(server.address(), FakeServer::port);
    pass(13);
    EXPECT_TRUE(events.empty()) << how;
    pass(3);
    EXPECT_EQ(events, std::vector{1}) << how;
    EXPECT_FALSE(socket.connecting()) << how;
  };
  server.refusing = true;
  fails("hangs up");
  server.refusing = false;
  server.mute(0);
  fails("greets, and no more");
  server.deaf = true;
  fails("says nothing");
}

// A switch from one network to another must not cost a second break.
TEST_F(ConnectionThreads, BreaksOnceWhenTheNetworkChanges) {
  join();
  controller.network = 0;
  ASSERT_TRUE(app.waitFor([&] { return server.times(10) == 1 && socket.connected(); }));
  controller.network = 1;
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return server.times(10) == 2 && socket.connected(); }));
  pass(6);
  EXPECT_EQ(server.times(10), 2);
  server.push(7, "");  // "who are you?"
  EXPECT_TRUE(app.waitFor([&] { return server.times(5) == 2; }));
}

TEST_F(ConnectionThreads, GetsOverARequestThatBreaksTheServer) {
  join();
  server.answer(5601, [&](const Json&) { return server.drop(), ""; });
  ask(5601);
  pass(60);
  EXPECT_EQ(silent, std::vector{5601});
  EXPECT_TRUE(socket.connected());
  EXPECT_EQ(events, std::vector{0});
}

TEST_F(ConnectionThreads, SaysHelloByDatagramUntilItIsHeard) {
  socket.listenConnection(SocketTCP::Connected, "System", [&] { server.mute(0); });
  connect();
  app.step(10);
  EXPECT_FALSE(socket.udpReady());
  server.mute(0, false);
  EXPECT_TRUE(app.waitFor([&] { return socket.udpReady(); }));
}

TEST_F(ConnectionThreads, IsLostOverSilenceAndRubbish) {
  join();
  server.push(1003, "not JSON");
  socket.listen(1003, [](int, const char*) { ADD_FAILURE() << "it was no JSON"; });
  ASSERT_TRUE(app.waitFor([&] { return server.times(10) == 1 && socket.connected(); }));
  server.sendRaw("\xff\xff\xff\xff\xff\xff\xff\xff\xff\xff");
  ASSERT_TRUE(app.waitFor([&] { return server.times(10) == 2 && socket.connected(); }));
  server.deaf = true;
  ASSERT_TRUE(app.waitFor([&] { return socket.reconnecting(); }));  // after five seconds
  server.deaf = false;
  ASSERT_TRUE(app.waitFor([&] { return server.times(10) == 3 && socket.connected(); }));
  EXPECT_EQ(events, std::vector{0});
}

TEST_F(ConnectionThreads, HasItsListenersInOrder) {
  connect();
  std::vector<std::string> calls;  // written by the line's thread, so read only while that waits
  auto note = [&](std::string who) { return [&calls, who](int, const char* text) { calls.push_back(who + text); }; };
  socket.listen(5804, note("first "));
  socket.cmdJSON(5804, "{}", "page", note("reply "));
  socket.listen(5804, note("late "));
  socket.cmdJSON(5804, "{}", "gone", note("never "));
  socket.cmdJSON(5804, "{}", note("second "));
  socket.removeListenersByGroup("gone");
  server.answer(5804, [n = 0](const Json&) mutable { return std::to_string(++n); });
  ASSERT_TRUE(app.waitFor([&] { return server.times(5804) == 3; }));
  bool over = false;
  socket.cmd(7000, [&](int, const char*) { engine::post([&] { over = true; }); });
  ASSERT_TRUE(app.waitFor([&] { return over; }));
  EXPECT_EQ(calls, (std::vector<std::string>{"first 1", "reply 1", "first 2", "late 2", "second 2", "first 3", "late 3"}));
}

TEST_F(ConnectionThreads, MeasuresItsLatency) {
  connect();
  EXPECT_EQ(socket.getLatencyAverage(), 10000);
  ASSERT_TRUE(app.waitFor([&] { return socket.hasLatencyData(); }));
  const float measured = socket.getLatencyAverage();
  EXPECT_LT(measured, 10000);
  server.mute(4);  // a probe counts as lost when two newer ones have been sent
  EXPECT_TRUE(app.waitFor([&] { return socket.getLatencyAverage() > measured; }));
}

TEST_F(ConnectionThreads, KeepsTheMatchInformed) {
  struct Page : MatchReceiver {
    void matchPacketReceived(int command, const char* payload, int length) override {
      note(std::to_string(command) + std::string(payload, size_t(length)));
    }
    void latencyCheckReceivedFromUDP(const char* payload, int length) override { note("latency" + std::string(payload, size_t(length))); }
    void matchSocketLostConnection() override { note("lost"); }
    void matchSocketReconnected() override { note("back"); }
    void note(std::string what) {
      engine::post([this, what] { notes.push_back(what); });
    }
    std::vector<std::string> notes;
  } page;
  controller.match = &socket;  // the lobby's server holds the match, too
  controller.enterMatch(page);
  join();
  std::string match = R"({"id":"the-match","iid":"7"})";
  socket.cmdJSON(203, match);
  EXPECT_EQ(socket.lobbyKind(), Session::Match);
  ASSERT_TRUE(app.waitFor([&] { return socket.udpReady(); }));
  server.sendDatagram(5321, "snapshot");
  socket.udp()->cmdBytes(5, "!");
  ASSERT_TRUE(app.waitFor([&] { return page.notes.size() == 2; }));

  std::string joined;
  server.answer(201, [&](const Json& body) { return joined = body.dump(), R"({"status":"ok"})"; });
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return page.notes.size() == 4 && !joined.empty(); }));
  EXPECT_EQ(joined, match);
  std::ranges::sort(page.notes.begin(), page.notes.begin() + 2);
  EXPECT_EQ(page.notes, (std::vector<std::string>{"5321snapshot", "latency!", "lost", "back"}));

  controller.leaveMatch(page);
  socket.resumeInLobby();
  joined.clear();
  server.drop();
  ASSERT_TRUE(app.waitFor([&] { return !joined.empty(); }));
  EXPECT_EQ(joined, R"({"iid":"the-lobby"})");
  EXPECT_EQ(page.notes.size(), 4u);
}

TEST_F(ConnectionThreads, LivesOnInTheBackground) {
  connect();
  controller.background = true;
  socket.enterBackground();
  server.heartbeats = 0;
  const auto start = std::chrono::steady_clock::now();
  auto passed = [start] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(); };
  constexpr double longerThanSilence = 7, pace = 3;                                   // seconds
  while (passed() < longerThanSilence || (server.heartbeats < 3 && passed() < 60)) {  // no frames run, so the test steps the server itself
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    server.step();
  }
  EXPECT_GE(server.heartbeats, 3);
  EXPECT_LE(server.heartbeats, 2 + passed() / pace);
  controller.background = false;
  app.step(3);
  EXPECT_TRUE(socket.connected());
}

TEST_F(ConnectionThreads, JoinsTheLobbyHoweverOftenItIsRefused) {
  connect();
  server.answer(201, [n = 0](const Json&) mutable { return ++n < 3 ? R"({"status":"error"})" : R"({"status":"ok"})"; });
  int joins = 0, silences = 0;
  socket.connectToLobby([&] { ++joins; }, [&] { ++silences; });
  ASSERT_TRUE(app.waitFor([&] { return joins; }));
  EXPECT_EQ(server.times(201), 3);
  server.mute(201);
  socket.connectToLobby([&] { ++joins; }, [&] { ++silences; });
  socket.killSocket();
  app.step(2);
  EXPECT_EQ(joins, 1);
  EXPECT_EQ(silences, 1);
}

TEST_F(ConnectionThreads, TalksToAChatServer) {
  SocketTCP chat(controller);
  chat.initForChat();
  chat.chatService = "1433";
  std::string heard;
  chat.listen(1003, [&](int, const char* text) { engine::post([&heard, text = std::string(text)] { heard = text; }); });
  chat.connectSocket(server.address());
  ASSERT_TRUE(app.waitFor([&] { return chat.connected(); }));
  server.push(1003, "not JSON, and welcome");
  ASSERT_TRUE(app.waitFor([&] { return !heard.empty(); }));
  EXPECT_EQ(server.heard, std::vector{0});  // no device is registered there
  EXPECT_FALSE(chat.udp());
}

TEST_F(ConnectionThreads, AsksNobodyInOfflinePlay) {
  controller.offline = true;
  ask(106);
  ask(9100);
  app.step(2);
  EXPECT_EQ(silent, std::vector{9100});
  std::string reply = R"({"status":"ok"})";
  std::vector<char> bytes(reply.begin(), reply.end());
  socket.readInTCP(106, JsonPayload, &bytes);
  app.step(2);
  EXPECT_EQ(answered, std::vector{106});
}

// Whatever the server does.
TEST_F(ConnectionThreads, ConnectsNoMoreThanTwentyTimesAMinute) {
  join();
  const double start = engine::seconds();
  pass(60, [&] {
    server.refusing = int(engine::seconds() - start) % 20 >= 10;
    if (socket.connected()) server.drop();
  });
  EXPECT_GE(server.connects, 10);
  EXPECT_LE(server.connects, 20);
}
