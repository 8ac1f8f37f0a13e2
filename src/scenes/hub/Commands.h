// The command that both pages send.
#pragma once

namespace command {
inline constexpr int playersOnline = 5613;
}  // namespace command
