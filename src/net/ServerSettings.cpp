#include "ServerSettings.h"

#include <cstdio>
#include <cstdlib>

#include "engine/Files.h"

namespace {
// From the environment, or else from a file beside the packaged ones or in the save folder.
std::string setting(const char* variable, const char* file, const char* other) {
  const char* set = std::getenv(variable);
  std::string value = set ? set : engine::readFile(file);
  value.erase(value.find_last_not_of(" \r\n") + 1);
  return value.empty() ? other : value;
}
}  // namespace

ServerSettings& serverSettings() {
  static ServerSettings settings{setting("BRISKO_SERVER", "server.address", "127.0.0.1"), setting("BRISKO_KEY", "server.key", ""),
                                 setting("BRISKO_SPONSOR_PAGE", "sponsor.page", "https://varnholt.example/"),
                                 setting("BRISKO_SUPPORT", "support.address", "support@brisko.example")};
  return settings;
}

Stored<std::string> storedServerHost() { return Stored<std::string>("serverHost", serverSettings().address); }
Stored<int> storedServerPort() { return Stored<int>("serverPort", defaultServerPort); }

std::string chosenServer() { return serverAddress(storedServerHost(), storedServerPort()); }

std::string serverAddress(const std::string& host, int port) {
  const bool web = host.starts_with("ws://") || host.starts_with("wss://");
  return web ? host : host + ":" + std::to_string(port);
}

void noteEncryptedRequest(bool answered) {
  constexpr size_t keyLength = 16;
  static bool keyWorks = false;
  keyWorks = keyWorks || answered;
  if (keyWorks) return;
  const std::string& key = serverSettings().key;
  const char* trouble = "may not be this server's";
  if (key.size() != keyLength) trouble = key.empty() ? "is missing" : "must have 16 characters";
  std::fprintf(stderr, "An encrypted request got no answer: the key (BRISKO_KEY, or the file server.key) %s.\n", trouble);
}
