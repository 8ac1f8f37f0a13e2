#include "RoomRules.h"
#include "core/Stored.h"
#include "net/ServerSettings.h"
#include "platform/SecureStore.h"

namespace {

std::string roomPasswordKey() { return "playerRoomPassword/" + chosenServer(); }

Stored<std::string> roomSettingsText() { return Stored<std::string>(Of::Account, "playerRoomSettings"); }
Stored<std::string> botSettingsText() { return Stored<std::string>("botMatchSettings"); }

}  // namespace

RoomRules storedRoomSettings() {
  RoomRules settings(Json::parse(roomSettingsText().get()), false);
  if (settings.roomPassword.empty())
    settings.roomPassword = platform::secretGet(roomPasswordKey());
  else
    storeRoomSettings(settings, true);  // moves the password to the secret store: an older version kept it among the settings
  return settings;
}

RoomRules storedBotSettings() { return RoomRules(Json::parse(botSettingsText().get()), true); }

// If an edit leaves the password empty, the stored one stays, because the server never sends it to the editor.
void storeRoomSettings(const RoomRules& settings, bool ofNewRoom) {
  if (!settings.roomPassword.empty())
    platform::secretPut(roomPasswordKey(), settings.roomPassword);
  else if (ofNewRoom)
    eraseRoomPassword();
  RoomRules open = settings;
  open.roomPassword.clear();
  roomSettingsText() = open.settingsJson().text();
}

void storeBotSettings(const RoomRules& settings) { botSettingsText() = settings.settingsJson().text(); }

void eraseRoomPassword() { platform::secretErase(roomPasswordKey()); }

void moveOldRoomPassword() {
  constexpr const char* oldKey = "playerRoomPassword";
  const std::string old = platform::secretGet(oldKey);
  if (!old.empty() && platform::secretPut(roomPasswordKey(), old)) platform::secretErase(oldKey);
}
