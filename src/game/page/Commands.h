#pragma once

// Messages to the servers about the user's powers.
namespace command {
inline constexpr int usePower = 5002;  // the server sends it back if it refuses the use
inline constexpr int pickPowers = 5003;
}  // namespace command
