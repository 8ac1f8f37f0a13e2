// The packaged files and the save folder.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

void searchPaths(std::vector<std::string> folders);  // of the packaged files; "" is their root
std::string findFile(std::string_view name);         // "" = none
std::string readFile(std::string_view name);         // the search paths in order, then the save folder; missing = empty
std::string readPath(const std::string& path);       // a file anywhere on the disk; from any thread
std::string saveFolder();
bool writeFile(std::string_view name, std::string_view bytes);  // replaces the whole file, in the save folder

}  // namespace engine
