#pragma once

namespace command {

inline constexpr int liveList = 9100;
inline constexpr int createRoom = 9101;
inline constexpr int joinRoom = 9102;
inline constexpr int leaveRoom = 9103;
inline constexpr int editRoom = 9104;
inline constexpr int readyInRoom = 9105;
inline constexpr int startRoomMatch = 9106;
inline constexpr int watchMatch = 9107;
inline constexpr int sayInRoom = 9108;
inline constexpr int currentRoom = 9109;
inline constexpr int roomChanged = 9110;      // a push
inline constexpr int roomMatchStarts = 9111;  // a push
inline constexpr int saidInRoom = 9112;       // a push
inline constexpr int kickGuest = 9113;

}  // namespace command
