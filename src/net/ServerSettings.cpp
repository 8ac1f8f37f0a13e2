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
  static ServerSettings settings = [] {
    ServerSettings s{setting("BRISKO_SERVER", "server.address", "127.0.0.1"), setting("BRISKO_KEY", "server.key", "")};
    if (!s.key.empty() && s.key.size() != 16) std::fputs("Nobody can log in: the servers' key must have 16 characters.\n", stderr);
    return s;
  }();
  return settings;
}
