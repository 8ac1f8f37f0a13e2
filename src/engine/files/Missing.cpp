#include "Missing.h"

#include <algorithm>
#include <cstdio>
#include <set>
#include <utility>

namespace engine {
namespace {

std::vector<std::string>& list() {
  static auto& files = *new std::vector<std::string>;
  return files;
}

}  // namespace

void reportMissing(std::string_view kind, std::string_view file, std::string_view why) {
  static auto& told = *new std::set<std::string, std::less<>>;
  if (std::ranges::find(list(), file) == list().end()) list().emplace_back(file);
  if (!told.emplace(file).second) return;
  const std::string line = "No " + std::string(kind) + ": " + std::string(file) + (why.empty() ? "" : "\n") + std::string(why) + "\n";
  std::fputs(line.c_str(), stderr);
}

std::vector<std::string> takeMissing() { return std::exchange(list(), {}); }

}  // namespace engine
