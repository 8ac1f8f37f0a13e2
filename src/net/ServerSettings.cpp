#include "ServerSettings.h"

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
  static ServerSettings settings{setting("BRISKO_SERVER", "server.address", "127.0.0.1"), setting("BRISKO_KEY", "server.key", "")};
  return settings;
}
