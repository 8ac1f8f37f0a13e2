// The command that only the home page sends.
#pragma once

namespace command {
inline constexpr int ballGold = 7700;
}  // namespace command
