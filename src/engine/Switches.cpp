#include "Switches.h"

#include <cctype>
#include <cstdio>
#include <map>
#include <string_view>

namespace engine {

namespace {

std::map<std::string, std::string, std::less<>> options;

bool isSize(const std::string& v) {
  int w = 0, h = 0, end = 0;
  return std::sscanf(v.c_str(), "%4dx%4d%n", &w, &h, &end) == 2 && size_t(end) == v.size() && w >= 320 && h >= 240 && w <= 4096 &&
         h <= 4096;
}
bool isPlace(const std::string& v) {
  int x = 0, y = 0, end = 0;
  return std::sscanf(v.c_str(), "%5d,%5d%n", &x, &y, &end) == 2 && size_t(end) == v.size();
}
bool isLanguage(const std::string& v) { return v.size() == 2 && std::islower(uint8_t(v[0])) && std::islower(uint8_t(v[1])); }
bool isTime(const std::string& v) {
  float s = 0;
  int end = 0;
  return std::sscanf(v.c_str(), "%f%n", &s, &end) == 1 && size_t(end) == v.size() && s >= 0 && s <= 3600;
}
bool isName(const std::string& v) { return !v.empty(); }

constexpr struct {
  std::string_view name, wants;  // `wants` is an example of its value; empty = it has none
  bool (*fits)(const std::string&);
} switches[] = {
    {"size", "1280x720", isSize},    {"lang", "tr", isLanguage}, {"data", "folder", isName}, {"stats", "", nullptr},
    {"shot", "picture.png", isName}, {"after", "3", isTime},     {"describe", "", nullptr},  {"at", "40,40", isPlace},
};

}  // namespace

std::string launchOption(std::string_view name) {
  const auto option = options.find(name);
  return option == options.end() ? "" : option->second;
}

void launchOption(std::string name, std::string value) { options[std::move(name)] = std::move(value); }

std::string readSwitches(int argc, char** argv) {
  for (int i = 1; i < argc; ++i) {
    std::string given = argv[i];
    auto* known = std::begin(switches);
    while (known != std::end(switches) && given != "--" + std::string(known->name)) ++known;
    if (known == std::end(switches)) return given + " means nothing here. See ./play --help";
    if (!known->fits) {
      launchOption(std::string(known->name), "on");
      continue;
    }
    std::string value = i + 1 < argc ? argv[++i] : "";
    if (!known->fits(value))
      return given + (value.empty() ? "" : " " + value) + " makes no sense. It goes like " + given + " " + std::string(known->wants);
    launchOption(std::string(known->name), value);
  }
  return "";
}

}  // namespace engine
