// Rooms that a player opens with rules of their own, and the editor of those rules.
#pragma once

#include <cstdint>
#include <string>

#include "Commands.h"

class Body;
class PopupBase;
class SocketTCP;
struct Reply;

// What the user does in players' rooms. He is in one at most, and stays in it during its matches.
class PlayerRooms {
 public:
  static PlayerRooms* getInstance();
  void listen(SocketTCP* socket);  // call it once, when the controller starts
  static bool on();                // unlike other features: off unless the server lists it

  bool inRoom() const;
  void enter(int command, const Body& request, PopupBase* door);  // `command` creates or joins a room, whose screen then replaces `door`
  bool takeRoom(const Reply& reply);                              // false: refused, or it holds no room
  void leave();
  void playElsewhere();  // call it when another match begins: leaves the room, so that nobody waits there
  void setReady(bool ready);
  void say(const std::string& text);
  void kickGuest();
  void watch(int64_t matchId);  // opens a live match, or shows an alert that says why not

  // ---- The room match that started last
  int powerSlots() const;
  bool powerAllowed(const std::string& key) const;
  static void returnToRoom();  // to the lobby, which opens the room that the player is still in
};

void openPlayerRoom();  // shows the room that the player is in

enum class RoomSettingsMode { create, edit, robotMatch };
void openRoomSettings(RoomSettingsMode mode);
