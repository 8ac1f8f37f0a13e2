#pragma once

#include <algorithm>

#include "core/GameApp.h"
#include "engine/Testing.h"
#include "standin/FakeServer.h"

// Like `waitFor`, but several times as fast as it would be played, yet slow enough for what goes over the line.
bool comes(engine::TestApp& t, const std::function<bool()>& what, float seconds = 20);

struct PlayedGame {  // made before the program that runs it
  GameApp game;
};

// The game on its home page: offline, or logged in at the server.
class Play : private PlayedGame, public engine::TestApp {
 public:
  explicit Play(FakeServer* server = nullptr, Options options = {});
  Play(FakeServer& server, const std::string& name, Options options = {});  // as another than "ada"
  void playOffline();
  void logIn(FakeServer& server, const std::string& name = "ada");
  void open(const std::string& page);  // as the game itself does, and waits until it stands
  bool comes(const std::function<bool()>& what, float seconds = 20) { return ::comes(*this, what, seconds); }

 private:
  void reachHome();
};
