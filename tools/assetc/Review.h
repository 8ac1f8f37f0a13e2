#pragma once
#include <functional>

#include "List.h"
#include "Text.h"

bool check(const fs::path& source, const fs::path& target);
void drawSheets(const fs::path& source, const fs::path& target, const std::vector<std::string>& only);
void printSounds(const fs::path& source, const fs::path& target);

using Report = std::function<void(const std::string& where, const std::string& what)>;  // from any thread
void checkSounds(const List& list, const fs::path& target, const Report& report);
void checkData(const List& list, const fs::path& target, const Report& report);
void checkTexts(const fs::path& source, const Report& report);
