#pragma once

#include <atomic>

#include "engine/App.h"
#include "net/ConnectionHost.h"

struct EmptyApp : engine::App {
  bool onStart() override { return true; }
};

// Stands in for the program around the connections.
struct TestController : ConnectionHost {
  bool isInBackground() const override { return background; }
  bool isOnSplash() const override { return splash; }
  bool isOffline() const override { return offline; }
  const SocketTCP* lobbyConnection() const override { return lobby; }
  const SocketTCP* matchConnection() const override { return match; }
  std::string lobbyId() const override { return "the-lobby"; }
  std::string matchId() const override { return "the-match"; }
  int connectionType() const override { return network; }
  int number(std::string_view name) const override { return name == "checkLatencyPacketCount" ? 20 : 900; }
  void matchConnectionFailed() override { ++matchFailures; }
  Device device() const override { return {.platform = "ANDROID", .language = "EN", .pushToken = token, .pushPlayerId = "p"}; }
  bool answerOffline(SocketTCP&, int command, std::string_view) override { return command == 106; }

  std::atomic<bool> background = false, offline = false;
  bool splash = false;
  const SocketTCP *lobby = nullptr, *match = nullptr;
  int network = 1, matchFailures = 0;
  std::string token = "t";
};
