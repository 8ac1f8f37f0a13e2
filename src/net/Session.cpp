#include "Session.h"

#include <utility>

void Session::accepted(int32_t id) {
  lobbyJoinBody.clear();
  matchJoinBody.clear();
  alive_ = true;
  id_ = id;
  refillReconnections();
}

void Session::join(int command, const std::string& body, const std::string& lobbyId, const std::string& matchId) {
  if (body.find(matchId) != std::string::npos)
    lobbyKind_ = Match;
  else if (body.find(lobbyId) != std::string::npos)
    lobbyKind_ = Lobby;
  if (command == JoinLobby && body != matchJoinBody) lobbyJoinBody = body;
  if (command == JoinMatch && body != lobbyJoinBody) matchJoinBody = body;
}

void Session::resumeInLobby(std::string lobbyJoin) {
  lobbyJoinBody = std::move(lobbyJoin);
  matchJoinBody.clear();
  lobbyKind_ = Lobby;
}
