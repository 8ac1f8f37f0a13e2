#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/Busy.h"
#include "engine/Clock.h"
#include "engine/Life.h"

// Which game server the player uses, and how the lobby's connection gets there.
class ServerManager {
 public:
  static ServerManager* getInstance();
  void chooseServer(const std::string& host, int port);
  void getNewServer();                                  // the outcome is a connection event: `Connected` also when it was up already
  void makeConnection(std::function<void()> callback);  // runs it once connected; when that fails for too long the user is told instead
  void backToServerList();
  void giveUpOnServer();                           // it does not answer: drops the line, says so, and leads back to the list
  bool connecting() const { return bool(page_); }  // for `makeConnection`, which then handles failures itself

  bool serverChosen = false;      // in this run of the program
  bool offlineRequested = false;  // the next splash page enters offline play

 private:
  void connected();
  void failed();

  engine::Alive::Token page_{};  // where `makeConnection` is under way; ends with it
  std::function<void()> pendingCallback;
  engine::Deadline lastAttempt_{};
  engine::Backoff pauses_{};
  std::optional<Busy> busy_{};
};
