#pragma once

#include <string>

#include "core/Stored.h"

inline constexpr int defaultServerPort = 1433;

// Where the servers are unless the player chooses, and the key that the game shares with them.
struct ServerSettings {
  std::string address;
  std::string key;  // 16 characters
  std::string sponsorPage{};
  std::string supportAddress{};  // where players write to
};
ServerSettings& serverSettings();  // main thread

// The game server that was chosen last.
Stored<std::string> storedServerHost();
Stored<int> storedServerPort();
std::string chosenServer();                                    // its address
std::string serverAddress(const std::string& host, int port);  // "host:port"; a web address carries its own port

// Notes how an encrypted request has ended. If none was ever answered, says on stderr that the key may be wrong, because no server says so.
void noteEncryptedRequest(bool answered);
