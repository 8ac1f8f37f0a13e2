// The commands that the home page sends.
#pragma once

namespace command {

inline constexpr int playersOnline = 5613;
inline constexpr int ballGold = 7700;

}  // namespace command
