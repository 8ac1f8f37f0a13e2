// The lobby's command for any player's profile.
#pragma once

namespace command {
inline constexpr int playerData = 5603;
}  // namespace command
