// The settings of a room or a custom match. They are sent and stored as one JSON document.
#pragma once

#include <optional>

#include "RoomOptions.h"
#include "core/Json.h"
#include "match/Rules.h"

struct RoomRules : RoomOptions {
  static constexpr int longestName = 24, longestPassword = 16;  // bytes

  RoomRules(const Json& document, bool againstBot);  // replaces invalid values, so that each is one of its option's choices
  Body settingsJson() const;
  match::Rules rules() const;
  std::string gameModeName() const { return gameModeNames[size_t(gameMode.selectedIndex)]; }

  bool allows(const std::string& power) const;
  void togglePower(const std::string& power);
  void showSkills();  // `skillOptions` take the values of `skillSide`

  std::string roomName, roomPassword;
  std::array<std::array<double, skillKeys.size()>, 2> skills{};  // the owner's, the opponent's
  std::vector<std::string> powers;

 private:
  void loadRules(const Json& rules);
  Body rulesJson() const;
};

std::optional<std::vector<std::string>> listedPowers(const Json& rules);  // no list: all are allowed

// ---- What the editor begins with next time. The password is kept in the secret store.
RoomRules storedRoomSettings();
RoomRules storedBotSettings();
void storeRoomSettings(const RoomRules& settings, bool ofNewRoom);
void storeBotSettings(const RoomRules& settings);
void eraseRoomPassword();
void moveOldRoomPassword();  // stored by an older version, for all servers; call it before another server is chosen
