#pragma once

#include <string>

inline constexpr int defaultServerPort = 1433;

// Where the servers are unless the player chooses, and the key that the game shares with them.
struct ServerSettings {
  std::string address;
  std::string key;  // 16 characters
  std::string sponsorPage{};
  std::string supportAddress{};  // where players write to
};
ServerSettings& serverSettings();  // main thread

// How an encrypted request has ended. Until one was answered, silence names the key on stderr: no server says that it is wrong.
void noteEncryptedRequest(bool answered);
