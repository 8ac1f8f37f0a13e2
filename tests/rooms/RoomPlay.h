#pragma once

#include "game/online/OnlinePlay.h"
#include "rooms/Api.h"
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

// Ada in the lobby, where the rooms' own rules hold.
struct RoomPlay : OnlinePlay {
  RoomPlay() {
    server.matches().rules.reset();
    UserSettings::getInstance()->setSeason(server.world.season);
    t.open("Menu");
  }

  void press(const std::string& name) {
    ASSERT_TRUE(t.comes([&] { return t.find(name); })) << name;
    t.step(20);
    t.tap(t.find(name));
  }
  void openEditor() {
    openRoomSettings(RoomSettingsMode::create);
    t.step(30);
  }
  int createRoom() {
    const int asked = server.times(command::currentRoom);
    press("action");
    EXPECT_TRUE(sees("Waiting for an opponent"));
    EXPECT_TRUE(t.comes([&] { return server.times(command::currentRoom) > asked; }));  // or its reply would overtake the next push
    return bob.ask(command::liveList).result.array("rooms").back().number("id");
  }
  void bobGetsReady() {
    bob.ask(command::readyInRoom, {{"ready", true}});
    ASSERT_TRUE(t.comes([&] { return t.findText("Ready") && !t.findText("Not ready"); }));
  }
  void startRoomMatch() {
    ASSERT_NO_FATAL_FAILURE(bobGetsReady());
    press("Start");
    ASSERT_TRUE(arrivesOn(pages::Game));
    bobJoins();
  }
  void returnToRoom() {
    ASSERT_TRUE(arrivesOn(pages::Menu));
    ASSERT_TRUE(t.comes([&] { return t.find("message"); }));
  }
};
