// The lobby's commands about the fortune wheel.
#pragma once

namespace command {
inline constexpr int spinStatus = 6023;
inline constexpr int wheel = 6024;  // its prizes; with a "spintype" a spin
}  // namespace command
