// The lobby's commands about the fortune wheel.
#pragma once

namespace command {
inline constexpr int spinStatus = 6023;
inline constexpr int wheel = 6024;  // asks for the prizes, or spins if it has a "spintype"
}  // namespace command
