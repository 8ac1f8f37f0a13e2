#pragma once

#include "game/online/OnlinePlay.h"
#include "rooms/hosted/Api.h"
#include "ui/ButtonImage.h"
#include "ui/lists/Rows.h"

// Turns the rows of the open editor as a player does.
inline void chooseSetting(engine::TestApp& t, const std::string& tab, const std::string& title, const std::string& value) {
  t.tap(t.find("tab " + tab));
  auto* row = dynamic_cast<OptionRow*>(t.find(title));
  ASSERT_TRUE(row) << title;
  for (int turns = 0; row->valueLabel->text() != value; ++turns) {
    ASSERT_LT(turns, 20) << title << " has no " << value;
    t.tap(row->up);
  }
}

// Ada in the lobby. Matches have the rules of their rooms, not the short ones of `OnlinePlay`.
struct RoomPlay : OnlinePlay {
  RoomPlay() {
    server.matches().rules.reset();
    UserSettings::getInstance()->setSeason(server.world.season);
    open("Menu");
  }

  void openEditor() {
    openRoomSettings(RoomSettingsMode::create);
    awaitPopup();
  }
  int createRoom() {
    const int asked = server.times(command::currentRoom);
    tap("action");
    EXPECT_TRUE(sees("Waiting for an opponent"));
    EXPECT_TRUE(comes([&] { return server.times(command::currentRoom) > asked; }));  // or its reply would overtake the next push
    return bob.ask(command::liveList).result.array("rooms").back().number("id");
  }
  void bobGetsReady() {
    bob.ask(command::readyInRoom, {{"ready", true}});
    ASSERT_TRUE(comes([&] { return findText("Ready") && !findText("Not ready"); }));
  }
  void startRoomMatch() {
    ASSERT_NO_FATAL_FAILURE(bobGetsReady());
    tap("Start");
    ASSERT_TRUE(arrivesOn(pages::Game));
    bobJoins();
  }
  void returnToRoom() {
    ASSERT_TRUE(arrivesOn(pages::Menu));
    ASSERT_TRUE(sees("message"));
  }
};
