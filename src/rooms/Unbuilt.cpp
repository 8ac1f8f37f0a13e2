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
bool PlayerRooms::inRoom() const { return false; }
bool PlayerRooms::takeRoom(const Reply&) { return false; }
void PlayerRooms::leave() {}
void PlayerRooms::watch(int64_t) {}
void openPlayerRoom() {}
void openSeasonRooms(Fn) {}
void openSpecialRooms(Fn) {}
bool checkShowSeasonEnd(int) { return false; }
