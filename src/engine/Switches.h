#pragma once

#include <string>

namespace engine {

// Keeps what the desktop program was told as launch options. What is wrong comes back as one line; empty = nothing.
std::string readSwitches(int argc, char** argv);

}  // namespace engine
