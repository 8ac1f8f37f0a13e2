// Finds the pages and popups that the tour passes by. Nobody need list a new one: the game's library names them.
#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace screens {

using Names = std::set<std::string>;

Names open();  // the page and all popups above it, by their classes

// Each leg stores what it has shown in the folder that all share. The last one to end returns what none has shown since the game was
// built; the others return nothing.
Names neverShown(const std::filesystem::path& folder, const std::string& leg, const Names& shown);

}  // namespace screens
