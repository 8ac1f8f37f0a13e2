#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "app/GameApp.h"
#include "engine/Testing.h"
#include "standin/FakeServer.h"

constexpr float longWait = 90;  // seconds of the game: the longest silence, and what comes of it

// Like `waitFor`, but several times as fast as it would be played, yet slow enough for what goes over the line.
bool comes(engine::TestApp& t, const std::function<bool()>& what, float seconds = longWait);

struct OwnServer {  // the first base of a player who has one: it is there before the game that logs in to it
  explicit OwnServer(const std::string& address = "") : server(address) {}
  FakeServer server;
};

struct PlayedGame {  // made before the program that runs it
  GameApp game;
};

// The game on its home page: offline, or logged in at the server.
class Play : private PlayedGame, public engine::TestApp {
 public:
  explicit Play(FakeServer* server = nullptr, Options options = {});
  Play(FakeServer& server, const std::string& name, Options options = {});  // as another than "ada"
  struct Launched {                                                         // and still where every player begins
    FakeServer& server;
  };
  explicit Play(Launched at, Options options = {});
  void playOffline();
  void logIn(FakeServer& server, const std::string& name = "ada");
  // The same from any screen; false where something else comes of it.
  bool headHome(FakeServer* server, const std::string& name = "ada", float seconds = longWait);
  void open(const std::string& page, const std::map<std::string, std::string>& params = {});  // as the game does, and until it stands

  // What a player does. `what` is a node's name, or else part of a text: in English, or as it is shown.
  bool sees(std::string_view what, float seconds = longWait);
  void tap(std::string_view what);  // as soon as it has come to rest and can be reached
  using TestApp::tap;               // at once
  void awaitPopup();                // until the one in front has sprung open
  void dismiss(std::string_view message, std::string_view button = "Okay");
  void fill(std::string_view field, std::string_view text);  // and presses return
  void back();
  void closeAll();           // the popups that have come by themselves
  void pass(float seconds);  // waits, and hears what a server sends meanwhile

  bool comes(const std::function<bool()>& what, float seconds = longWait) { return ::comes(*this, what, seconds); }
  bool arrivesOn(int page, float seconds = longWait);
  bool hears(int command, int times = 1);    // the server
  std::string label(std::string_view name);  // what the label of that name reads
  static size_t popups();

 protected:
  engine::Node* lookFor(std::string_view what);

 private:
  FakeServer* server_ = nullptr;
};
