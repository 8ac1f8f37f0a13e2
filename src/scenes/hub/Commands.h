// The command that both the home page and the lobby send.
#pragma once

namespace command {
inline constexpr int playersOnline = 5613;
}  // namespace command
