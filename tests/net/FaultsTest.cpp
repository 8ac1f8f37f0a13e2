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
#include "engine/Clock.h"
#include "engine/Testing.h"
#include "net/SocketTCP.h"

namespace {

// Open descriptors and running threads.
std::pair<int, int> held() {
  auto entries = [](const char* folder) { return int(std::distance(std::filesystem::directory_iterator(folder), {})); };
  return {entries("/proc/self/fd"), entries("/proc/self/task")};
}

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
    int command = 7000 + roll(5);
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
        server.repeat(command, 2);
        return later(length, [=, this] { server.repeat(command, 1); });
      case 8:
        return server.delay(command, float(length));
      case 9:
        return server.sendRaw(halfFrame());
      case 10:
        return server.sendRaw(noise());
      case 11:
        return server.push(command, "{");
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

 private:
  template <class Flag>
  void last(double s, Flag& flag) {
    flag = true;
    later(s, [&flag] { flag = false; });
  }
  void later(double s, std::function<void()> cure) { cures.emplace_back(engine::seconds() + s, std::move(cure)); }
  std::string halfFrame() {
    std::string frame;
    writeFrame(frame, 7000, JsonPayload, R"({"status":"ok"})");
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
TEST(FaultsThreads, EndEveryRequestOnceAndLeaveNothingBehind) {
  const char *minutes = std::getenv("FAULT_MINUTES"), *seed = std::getenv("FAULT_SEED");
  const double length = minutes ? std::atof(minutes) * 60 : 60;
  EmptyApp program;
  engine::TestApp app(program, {.pictures = false});
  std::thread([] {}).join();  // a sanitizer starts its own with the first
  auto before = held();
  std::vector<int> ends;  // of each request
  {
    FakeServer server;
    TestController controller;
    SocketTCP socket(controller);
    controller.lobby = &socket;
    socket.init(true);
    auto connect = [&] { socket.connectSocket(server.address(), FakeServer::port); };
    int resumes = 0, losses = 0;
    socket.listenConnection(SocketTCP::Connected, "System", [&] { socket.connectToLobby([] {}); });
    // The user sees a dialog, and taps it away.
    for (int event : {SocketTCP::CouldNotConnect, SocketTCP::Lost})
      socket.listenConnection(event, "System", [&] { ++losses, engine::after(socket.alive, 5, connect); });
    connect();

    Trouble trouble(server, controller, socket, seed ? unsigned(std::atoi(seed)) : 5);
    int firstMinute = 0;
    const double start = engine::seconds();
    app.waitFor(
        [&] {
          trouble.step();
          if (!socket.connected() && !socket.connecting() && !socket.reconnecting() && trouble.roll(1000) == 0) connect();
          if (trouble.roll(10) == 0) {
            size_t n = ends.size();
            ends.push_back(0);
            auto end = [&ends, n] { engine::post([&ends, n] { ++ends[n]; }); };
            socket.request({.id = 7000 + trouble.roll(5),
                            .body = R"({"n":1})",
                            .type = trouble.roll(2) ? JsonPayload : SecretPayload,
                            .once = trouble.roll(3) == 0,
                            .limit = 5,
                            .reply = [end](int, const char*) { end(); },
                            .onSilence = end});
          }
          if (engine::seconds() < start + 60) firstMinute = server.connects;
          return engine::seconds() > start + length;
        },
        float(length * 2));
    resumes = server.times(10);
    std::cout << ends.size() << " requests, " << server.connects << " connects, " << resumes << " resumes, " << losses << " dialogs\n";
    EXPECT_LE(firstMinute, 20);
    EXPECT_GT(resumes, 1);
    socket.closeSocket();
    app.step(3);
  }
  EXPECT_EQ(std::ranges::count(ends, 1), std::ssize(ends));
  app.waitFor([&] { return held() == before; });
  EXPECT_EQ(held(), before);
}
