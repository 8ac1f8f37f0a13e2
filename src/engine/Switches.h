// The command line of the desktop program.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string launchOption(std::string_view name);  // what a switch of the desktop program said; "" = nothing
void launchOption(std::string name, std::string value);

// Keeps the command line's switches as launch options. Returns an error as one line; empty = none.
std::string readSwitches(int argc, char** argv);

}  // namespace engine
