#pragma once

#include <atomic>
#include <cstdint>
#include <string>

// What outlives a broken line: the session on the server, and what it has joined. It knows no socket. Main thread, unless
// a comment says otherwise.
class Session {
 public:
  enum Command {
    Accept = 0,
    Greeting = 1,
    Register = 5,
    Heartbeat = 6,
    RegisterAgain = 7,
    Resume = 10,
    JoinLobby = 201,
    JoinMatch = 203,
    Echo = 5700
  };
  enum Joined { Nothing, Lobby, Match };
  static constexpr int reconnections = 20;

  void accepted(int32_t id);  // a new one
  void refillReconnections() { reconnectBudget = reconnections; }
  void giveUp() { reconnectBudget = -1; }
  void end() { alive_ = false; }
  bool alive() const { return alive_; }
  int32_t id() const { return id_; }
  bool mayReconnect() const { return alive_ && reconnectBudget > 0 && !(lobbyJoinBody.empty() && matchJoinBody.empty()); }
  void countReconnection() { --reconnectBudget; }

  // Remembers this join, because it has to be repeated after a resume.
  void join(int command, const std::string& body, const std::string& lobbyId, const std::string& matchId);
  void resumeInLobby(std::string lobbyJoin);  // from now on; no longer in the match
  const std::string& rejoinBody(bool matchToo) const { return matchToo && !matchJoinBody.empty() ? matchJoinBody : lobbyJoinBody; }
  Joined lobbyKind() const { return lobbyKind_; }  // any thread

 private:
  bool alive_ = false;
  int32_t id_ = 0;
  int reconnectBudget = 0;
  std::string lobbyJoinBody, matchJoinBody;
  std::atomic<Joined> lobbyKind_ = Nothing;
};
