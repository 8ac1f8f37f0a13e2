#pragma once

class SocketTCP;

void startRooms();  // at launch: hears pushes, and resets what belongs to the account when that ends

class PlayerRooms {
 public:
  static PlayerRooms* getInstance();
  void listen(SocketTCP* socket);  // while the controller is being made: never ask for it here
};
