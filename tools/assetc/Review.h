#pragma once
#include <exception>
#include <functional>
#include <optional>
#include <string>

#include "List.h"
#include "Text.h"

bool check(const fs::path& source, const fs::path& target);
void drawSheets(const fs::path& source, const fs::path& target, const std::vector<std::string>& only);
void printSounds(const fs::path& source, const fs::path& target);

using Report = std::function<void(const std::string& where, const std::string& what)>;  // from any thread

// What a packaged file holds. Nothing if it is missing, which has its own report, or can't be read.
template <class Read>
auto readPackaged(const fs::path& target, const std::string& path, Read read, const Report& report) {
  std::optional<decltype(read(std::string()))> content;
  try {
    if (const auto bytes = readFile(target / path)) content = read(*bytes);
  } catch (const std::exception&) { report(path, "can't be read"); }
  return content;
}

void checkSounds(const List& list, const fs::path& target, const Report& report);
void checkData(const List& list, const fs::path& target, const Report& report);
void checkTexts(const fs::path& source, const Report& report);
