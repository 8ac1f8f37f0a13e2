// Finds the pages and popups that the tour passes by. Nobody need list a new one: the game's library names them.
#pragma once

#include <filesystem>
#include <set>
#include <string>

namespace screens {

using Names = std::set<std::string>;

Names open();  // the page and all popups above it, by their classes

// Each leg hands in what it has shown, into the folder that they share. The one that ends last since the game was built learns
// what none of them has shown; the others learn nothing.
Names neverShown(const std::filesystem::path& folder, const std::string& leg, const Names& shown);

}  // namespace screens
