// The commands of the team's chat.
#pragma once

namespace command {
inline constexpr int fetchWall = 1001;
inline constexpr int writeOnWall = 1002;
inline constexpr int wallChanged = 1003;
inline constexpr int countUnread = 1005;
inline constexpr int lastMessageTime = 1006;
inline constexpr int writeOnWallByLobby = 8005;
}  // namespace command
