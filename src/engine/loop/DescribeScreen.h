#pragma once

#include <string>

#include "engine/Node.h"

// What a player sees, for those who play without eyes: tests and scripts.
namespace engine {

Rect seen(const Node& n);  // the visible part, on screen; none if a side is negative

// A line for each node that is seen, but for plain pictures and groups without a name, from back to front:
//     320 291 Label HomePage/DialogSimpleAlert/ButtonImageWithText/Label "OK"
// Its middle in the frame's pixels from the top left, its class, the names or classes that lead to it, and its text.
std::string describeScreen();

}  // namespace engine
