// What the nodes of a test have reported, in order.
#pragma once

#include <string>
#include <utility>

inline std::string heard;
inline std::string flush() { return std::exchange(heard, {}); }
