#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iostream>
#include <random>
#include <thread>

#include "FakeServer.h"
#include "TestController.h"
#include "core/Ask.h"
#include "core/Delegate.h"
#include "engine/Clock.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"

namespace {

// Open descriptors and running threads.
std::pair<int, int> held() {
  auto entries = [](const char* folder) { return int(std::distance(std::filesystem::directory_iterator(folder), {})); };
  return {entries("/proc/self/fd"), entries("/proc/self/task")};
}

constexpr int firstCommand = 9990, commands = 5;
constexpr int doubled = firstCommand + commands;  // a reply that comes twice cannot be told from the next one

// All that can go wrong between a phone and a server, in no order.
class Trouble {
 public:
  Trouble(FakeServer& server, TestController& controller, SocketTCP& socket, unsigned seed)
      : server(server), controller(controller), socket(socket), chance(seed) {}

  int roll(int n) { return int(chance() % unsigned(n)); }
  void step() {
    std::erase_if(cures, [](auto& cure) { return cure.first <= engine::seconds() && (cure.second(), true); });
    if (engine::seconds() < next) return;
    next = engine::seconds() + roll(3000) * .001;
    int command = firstCommand + roll(commands);
    double length = roll(3000) * .001;
    switch (roll(16)) {
      case 0:
      case 1:
      case 2:
        return server.drop();
      case 3:
        return last(length * 2.5, server.deaf);
      case 4:
        return last(length, server.refusing);
      case 5:
        return last(length, controller.splash);
      case 6:
        server.mute(command);
        return later(length, [=, this] { server.mute(command, false); });
      case 7:
        server.repeat(doubled, 2);
        return later(length, [this] { server.repeat(doubled, 1); });
      case 8:
        server.delay(command, float(length * 3));
        return later(length, [=, this] { server.delay(command, 0); });
      case 9:
        return server.sendRaw(halfFrame());
      case 10:
        return server.sendRaw(noise());
      case 11:
        return server.push(doubled, "{");
      case 12:
        controller.network = 1 - controller.network;
        return;
      case 13:
        return roll(4) ? void() : server.forgetSessions();
      case 14:
        return roll(4) ? void() : socket.closeSocket();
      case 15:
        return later(length, [this] {
          server.drop();
          server.drop();
        });
    }
  }
  void stop() {
    for (auto& cure : std::exchange(cures, {})) cure.second();
    server.drop();  // half a frame may still lie in the stream
  }

 private:
  template <class Flag>
  void last(double s, Flag& flag) {
    flag = true;
    later(s, [&flag] { flag = false; });
  }
  void later(double s, std::function<void()> cure) { cures.emplace_back(engine::seconds() + s, std::move(cure)); }
  std::string halfFrame() {
    std::string frame;
    writeFrame(frame, doubled, JsonPayload, R"({"status":"ok"})");
    return frame.substr(0, size_t(1 + roll(int(frame.size()) - 1)));
  }
  std::string noise() {
    std::string bytes(size_t(roll(200)), ' ');
    for (char& c : bytes) c = char(roll(256));
    return bytes;
  }
  FakeServer& server;
  TestController& controller;
  SocketTCP& socket;
  std::mt19937 chance;
  double next = 0;
  std::vector<std::pair<double, std::function<void()>>> cures;
};

}  // namespace

// One minute here; FAULT_MINUTES=10 and FAULT_SEED=... for a longer look.
TEST(FaultsThreads, EndEveryRequestOnceWithItsOwnReplyAndLeaveNothingBehind) {
  const char *minutes = std::getenv("FAULT_MINUTES"), *seed = std::getenv("FAULT_SEED");
  const double length = minutes ? std::atof(minutes) * 60 : 60;
  EmptyApp program;
  engine::TestApp app(program, {.pictures = false});
  std::thread([] {}).join();  // with the first thread, a sanitizer starts one of its own
  delegate();                 // and the controller opens the file of stored settings
  auto before = held();
  std::vector<int> ends;  // how often each request has ended
  {
    FakeServer server;
    server.lockstep = false;
    TestController controller;
    SocketTCP socket(controller);
    controller.lobby = &socket;
    socket.init(true);
    auto connect = [&] { socket.connectSocket(server.address(), FakeServer::port); };
    auto connectUnlessUp = [&] {
      if (!socket.connected()) connect();
    };
    int resumes = 0, losses = 0;
    socket.listenConnection(SocketTCP::Connected, "System", [&] { socket.connectToLobby([] {}); });
    // The user sees a dialog, and taps it away.
    for (int event : {SocketTCP::CouldNotConnect, SocketTCP::Lost})
      socket.listenConnection(event, "System", [&] { ++losses, engine::after(socket.alive, 5, connectUnlessUp); });
    connect();

    Trouble trouble(server, controller, socket, seed ? unsigned(std::atoi(seed)) : 5);
    for (int command = firstCommand; command <= doubled; ++command)
      server.answer(command, [](const Json& body) { return Body{{"status", "ok"}, {"result", body.number("n")}}.text(); });
    int answers = 0, polled = 0;
    // A few numbers come again and again, as retries do; what spends has one of its own.
    auto askOne = [&](int command) {
      const size_t index = ends.size();
      ends.push_back(0);
      const bool once = trouble.roll(3) == 0;
      const int n = once ? 100 + int(index) : trouble.roll(3);
      auto done = [&, index, command, n](const Reply& reply) {
        ++ends[index];
        answers += reply.ok;
        EXPECT_TRUE(reply.silent || command == doubled || reply.result.number("") == n) << n << " got " << reply.whole.dump();
      };
      ask(socket.alive, command, {{"n", n}}, done, {.secret = trouble.roll(2) == 0, .once = once, .limit = 5, .via = &socket});
    };
    auto heardPoll = [&](const Reply& reply) {
      ++polled;
      EXPECT_EQ(reply.result.number(""), 77);
    };
    poll(socket.alive, 1, firstCommand, {{"n", 77}}, heardPoll, {.limit = 5, .via = &socket});
    int firstMinute = 0;
    const double start = engine::seconds();
    app.waitFor(
        [&] {
          trouble.step();
          if (!socket.connected() && !socket.connecting() && !socket.reconnecting() && trouble.roll(1000) == 0) connect();
          if (trouble.roll(10) == 0) askOne(firstCommand + trouble.roll(commands + 1));
          if (engine::seconds() < start + 60) firstMinute = server.connects;
          return engine::seconds() > start + length;
        },
        float(length * 2));
    resumes = server.times(10);
    std::cout << ends.size() << " requests, " << server.connects << " connects, " << resumes << " resumes, " << losses << " dialogs\n";
    EXPECT_LE(firstMinute, 20);
    EXPECT_GT(resumes, 1);

    trouble.stop();
    app.waitFor([&] { return !socket.connected(); }, 10);  // unless it is back already
    if (!socket.connecting()) connect();
    ASSERT_TRUE(app.waitFor([&] { return socket.connected() && std::ranges::count(ends, 0) == 0; }));
    const int answersBefore = answers, polledBefore = polled;
    for (int command = firstCommand; command < doubled; ++command) askOne(command);
    EXPECT_TRUE(app.waitFor([&] { return answers == answersBefore + commands && polled > polledBefore; })) << "the faults are over";
    socket.closeSocket();
    app.step(3);
  }
  EXPECT_EQ(std::ranges::count(ends, 1), std::ssize(ends));
  app.waitFor([&] { return held() == before; });
  EXPECT_EQ(held(), before);
}
