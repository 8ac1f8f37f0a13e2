#pragma once

#include "core/Words.h"

class SocketTCP;

class PlayerRooms {
 public:
  static PlayerRooms* getInstance();
  void listen(SocketTCP* socket);  // while the controller is being made: never ask for it here
};
