#include "Api.h"

PlayerRooms* PlayerRooms::getInstance() {
  static auto* instance = new PlayerRooms;
  return instance;
}
void PlayerRooms::listen(SocketTCP*) {}

bool PlayerRooms::on() { return false; }
void PlayerRooms::returnToRoom() {}
int PlayerRooms::powerSlots() const { return 3; }
bool PlayerRooms::powerAllowed(const std::string&) const { return true; }
void openRoomSettings(RoomSettingsMode) {}
