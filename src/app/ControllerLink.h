#pragma once

#include "net/ConnectionHost.h"

// What the connections ask of the controller.
class ControllerLink : public ConnectionHost {
 public:
  bool isInBackground() const override;
  bool isOffline() const override;
  const SocketTCP* lobbyConnection() const override;
  std::string lobbyId() const override;
  std::string matchId() const override;

  const SocketTCP* matchConnection() const override;
  bool isOnSplash() const override;
  int connectionType() const override;
  int number(std::string_view name) const override;
  bool hasNeedToConnectLobby() const override;
  void checkAutoAcceptMatchRequest() override;
  void matchConnectionFailed() override;
  bool answerOffline(SocketTCP& socket, int command, std::string_view body) override;
  Device device() const override;
};
