#pragma once

namespace command {

inline constexpr int linkAccount = 6014;  // with Facebook or the game services, depending on the body
inline constexpr int achievementTotals = 6016;

}  // namespace command
