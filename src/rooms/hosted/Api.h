#pragma once

#include "core/Words.h"

class SocketTCP;

class PlayerRooms {
 public:
  static PlayerRooms* getInstance();
  void listen(SocketTCP* socket);  // while the controller is being made: never ask for it here
  static bool on();
  static void returnToRoom();
  int powerSlots() const;  // of the running room match
  bool powerAllowed(const std::string& key) const;
};

enum class RoomSettingsMode { create, edit, robotMatch };
void openRoomSettings(RoomSettingsMode mode);
