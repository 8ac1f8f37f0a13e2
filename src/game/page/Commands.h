#pragma once

// What the match page tells the servers of the user's powers.
namespace command {
inline constexpr int usePower = 5002;  // comes back when the use was refused
inline constexpr int pickPowers = 5003;
}  // namespace command
