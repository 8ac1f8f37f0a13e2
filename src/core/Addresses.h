#pragma once

#include <string>

// The product's pages stand in legal.json, beside the packaged files or in the save folder: {"privacy": "https://...", ...}
std::string webAddress(const std::string& page);  // empty when it is not set
