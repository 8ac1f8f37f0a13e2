#pragma once
#include "Text.h"

bool check(const fs::path& source, const fs::path& target);
void drawSheets(const fs::path& source, const fs::path& target, const std::vector<std::string>& only);
