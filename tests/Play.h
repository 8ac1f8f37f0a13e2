#pragma once

#include "FakeServer.h"
#include "core/GameApp.h"
#include "engine/Testing.h"

struct PlayedGame {  // made before the program that runs it
  GameApp game;
};

// The game on its home page: offline, or logged in at the server.
class Play : private PlayedGame, public engine::TestApp {
 public:
  explicit Play(FakeServer* server = nullptr, Options options = {});
  void logIn(FakeServer& server);  // by way of the page where servers are chosen
  void playOffline();
  void open(const std::string& page);  // as the game itself does, and waits until it stands
};
