#include "Device.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

#include "Activity.h"
#include "engine/Switches.h"

namespace platform {

namespace {

// "tr_TR.UTF-8", or nothing where no language is chosen.
std::string locale() {
  for (auto* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    std::string chosen = value;
    return chosen.starts_with("C.") || chosen == "C" || chosen == "POSIX" ? "" : chosen;
  }
  return "";
}

}  // namespace

std::string deviceLanguage() {
  if (auto chosen = engine::launchOption("lang"); !chosen.empty()) return chosen;
  std::string language = locale().substr(0, 2);
  return language.size() == 2 ? language : "en";
}

std::string deviceCountry() {
  std::string chosen = locale();
  return chosen.size() >= 5 && chosen[2] == '_' ? chosen.substr(3, 2) : "";
}

bool openUrl(std::string_view url) {
  bool known = url.starts_with("https://") || url.starts_with("http://") || url.starts_with("market://");
  bool clean = std::all_of(url.begin(), url.end(), [](unsigned char c) { return c > ' ' && c != 127; });
  return known && clean && activity().call<bool>("openURL", url);
}

}  // namespace platform
