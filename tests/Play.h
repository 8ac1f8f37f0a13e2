#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "app/GameApp.h"
#include "engine/Testing.h"
#include "standin/FakeServer.h"

constexpr float longWait = 90;  // seconds of the game: enough for a request's longest silence, and for what follows it

// Like `waitFor`, but several times faster than real time, yet slow enough for the connection's threads.
bool comes(engine::TestApp& t, const std::function<bool()>& what, float seconds = longWait);

struct OwnServer {  // the first base of a fixture, so that the server exists before the game that logs in to it
  explicit OwnServer(const std::string& address = "") : server(address) {}
  FakeServer server;
};

struct PlayedGame {  // a base of `Play`, so that the game exists before the `TestApp` that runs it
  GameApp game;
};

// The game on its home page: offline, or logged in at the server.
class Play : private PlayedGame, public engine::TestApp {
 public:
  explicit Play(FakeServer* server = nullptr, Options options = {});
  Play(FakeServer& server, const std::string& name, Options options = {});  // as a player other than "ada"
  struct Launched {                                                         // for a game that has just started, and is not logged in
    FakeServer& server;
  };
  explicit Play(Launched at, Options options = {});
  void playOffline();
  void logIn(FakeServer& server, const std::string& name = "ada");
  // Goes home from any screen: logged in at the server, or offline without one. False if the game ends up elsewhere.
  bool headHome(FakeServer* server, const std::string& name = "ada", float seconds = longWait);
  void open(const std::string& page, const std::map<std::string, std::string>& params = {});  // as the game does; waits until it is open

  // What a player does. `what` is a node's name, or else part of a text: in English, or as it is shown.
  bool sees(std::string_view what, float seconds = longWait);
  void tap(std::string_view what);  // waits until it no longer moves and can be reached
  using TestApp::tap;               // taps at once
  void awaitPopup();                // waits until the popup in front is fully open
  void dismiss(std::string_view message, std::string_view button = "Okay");
  void fill(std::string_view field, std::string_view text);  // and presses return
  void back();
  void closeAll();           // closes the popups, for instance those that have come by themselves
  void pass(float seconds);  // waits, and lets the server's pushes and answers arrive

  bool comes(const std::function<bool()>& what, float seconds = longWait) { return ::comes(*this, what, seconds); }
  bool arrivesOn(int page, float seconds = longWait);
  bool hears(int command, int times = 1);    // whether the server gets the command so many times
  std::string label(std::string_view name);  // what the label of that name reads
  static size_t popups();

 protected:
  engine::Node* lookFor(std::string_view what);

 private:
  FakeServer* server_ = nullptr;
};
