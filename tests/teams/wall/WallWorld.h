// A member of the demonstration's team at its wall, which is empty unless the test fills it.
#pragma once

#include "core/Ask.h"
#include "net/SocketTCP.h"
#include "standin/Walls.h"
#include "teams/TeamWorld.h"
#include "teams/chat/ChatHandler.h"
#include "teams/chat/Commands.h"
#include "teams/service/Commands.h"
#include "teams/wall/WallNode.h"

// Passed to mute, drop and deafen, it confines them to the chat connection, so that match requests
// on the other line still get through.
inline const standin::Aim chatLine{.line = standin::Line::Chat};

struct WallWorld : TeamWorld {
  explicit WallWorld(Options options = {}) : TeamWorld("ada", options) {
    clubs.admit(club, bob);
    // Bob joins the team's chat under his id and the team's, as in "7_3", so that bobsChat() hears
    // what is written on the wall.
    server.as("bob", standin::Line::Chat).ask(Session::JoinMatch, {{"iid", bob.idText() + "_" + std::to_string(club.id)}});
  }
  bool openWall() {
    teams.openTeamPopup();
    return loaded();
  }
  bool openWallUnderBob() {  // he is the captain, and the player a plain member
    club.roles[bob.id] = "captain";
    club.roles[ada.id] = "member";
    return openWall();
  }
  // The 90 steps let the opening come to rest, so that taps hit buttons in their final places.
  bool loaded() {
    if (!reachesWall()) return false;
    step(90);
    return true;
  }
  WallNode& list() { return static_cast<WallNode&>(*find("wall")); }
  standin::Person& bobsChat() { return server.as("bob", standin::Line::Chat); }
  void click(Node* button) {
    step(10);
    tap(button);
  }
  void write(std::string_view text) {
    tap("Enter Your Message");
    type(text);
    step(30);
  }
  bool gone(std::string_view text) {
    return comes([&] { return !findText(text); });
  }

  standin::Walls& walls = server.world.subject<standin::Walls>();
  standin::Player& ada = server.player("ada");
  standin::Player& bob = server.player("bob");
  // Members are initialised in the order of their declaration, so `ada` has to stand above `club`,
  // which is looked up through her.
  standin::Club& club = *clubs.of(ada);
  ChatHandler& chat = *teams.getChatHandler();
};
