// The lobby's commands about the surprise bag.
#pragma once

namespace command {
inline constexpr int bagState = 6021;
inline constexpr int openBag = 6022;
}  // namespace command
