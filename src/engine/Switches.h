// The command line of the desktop program.
#pragma once

#include <string>
#include <string_view>

namespace engine {

std::string launchOption(std::string_view name);  // what a switch of the desktop program said; "" = nothing
void launchOption(std::string name, std::string value);

// Keeps what the desktop program was told as launch options. What is wrong comes back as one line; empty = nothing.
std::string readSwitches(int argc, char** argv);

}  // namespace engine
