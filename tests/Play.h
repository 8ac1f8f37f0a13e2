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
  void playOffline();
  void logIn(FakeServer& server);
  void open(const std::string& page);  // as the game itself does, and waits until it stands

  // Like `waitFor`, but time flies between the answers of a server.
  bool comes(const std::function<bool()>& what, float seconds = 20);

 private:
  void reachHome();
};
