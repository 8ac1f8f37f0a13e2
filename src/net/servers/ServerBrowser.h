#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Finds the game servers: asks the master server for the list, and each one for its name, its players and its ping.
class ServerBrowser {
 public:
  struct Server {
    std::string address;  // a.b.c.d:port, as the master listed it
    std::string host;
    int port = 0;
    std::string name{};
    int players = 0;
    int ping = -1;  // ms; -1 while it does not answer
  };
  static ServerBrowser* getInstance();
  void start();
  void stop();
  std::vector<Server> servers() const;  // by name
  bool masterAnswered() const;

  struct State;  // shared with the thread that runs for it, which may outlive it for a moment

 private:
  static void run(const std::shared_ptr<State>& state);
  std::shared_ptr<State> state_;
};
