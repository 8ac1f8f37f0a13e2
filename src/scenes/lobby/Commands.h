// The commands that only the lobby's page sends.
#pragma once

namespace command {

inline constexpr int seasonState = 5610;
inline constexpr int newsLine = 5702;

}  // namespace command
