// The settings of a room or a custom match as one document: as the server takes and tells them, and as this device keeps them.
#pragma once

#include <optional>

#include "RoomOptions.h"
#include "core/Json.h"
#include "match/Rules.h"

struct RoomRules : RoomOptions {
  static constexpr int longestName = 24, longestPassword = 16;  // bytes

  RoomRules(const Json& document, bool againstBot);  // whatever it holds, every value ends on a choice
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

// ---- What the editor begins with next time. The password rests in the secret store.
RoomRules storedRoomSettings();
RoomRules storedBotSettings();
void storeRoomSettings(const RoomRules& settings, bool ofNewRoom);
void storeBotSettings(const RoomRules& settings);
void eraseRoomPassword();
void moveOldRoomPassword();  // from when there was one for all servers: before another is chosen
