// Rooms that a player opens with rules of their own, and the editor of those rules.
#pragma once

#include <cstdint>
#include <string>

#include "Commands.h"

class Body;
class PopupBase;
class SocketTCP;
struct Reply;

// The user's part in the server's rooms: one at most is held, also while its matches are played.
class PlayerRooms {
 public:
  static PlayerRooms* getInstance();
  void listen(SocketTCP* socket);  // while the controller is being made
  static bool on();                // unlike other features: off unless the server lists it

  bool inRoom() const;
  void enter(int command, const Body& request, PopupBase* door);  // by creating or joining one; its screen takes the door's place
  bool takeRoom(const Reply& reply);                              // false: refused, or it holds no room
  void leave();
  void playElsewhere();  // another match begins, which the room's owner must not wait for
  void setReady(bool ready);
  void say(const std::string& text);
  void kickGuest();
  void watch(int64_t matchId);  // a live match: overlay, request, and the match page or an alert

  // ---- The room match that started last
  int powerSlots() const;
  bool powerAllowed(const std::string& key) const;
  static void returnToRoom();  // to the lobby, which opens a held room
};

void openPlayerRoom();  // the held one

enum class RoomSettingsMode { create, edit, robotMatch };
void openRoomSettings(RoomSettingsMode mode);
