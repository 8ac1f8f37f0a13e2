#pragma once

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Delegate.h"
#include "core/UserSettings.h"

// A game that has just started: it shows the server list, or a newcomer's first questions. Ada has an account at the server.
struct Startup : Play {
  explicit Startup(FakeServer& server, Options options = {}) : Play(Launched{server}, std::move(options)) {
    server.addPlayer("ada", "Secret7");
  }
  void enter() {
    tap("Stand-in");
    tap("Tap to play");
  }
};

// For tests that change nothing before the start.
struct StartupAtServer : testing::Test, OwnServer, Startup {
  StartupAtServer() : Startup(server) {}
};
