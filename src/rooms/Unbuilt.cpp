#include "Api.h"

PlayerRooms* PlayerRooms::getInstance() {
  static auto* instance = new PlayerRooms;
  return instance;
}
void PlayerRooms::listen(SocketTCP*) {}
