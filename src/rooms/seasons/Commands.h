#pragma once

namespace command {

inline constexpr int seasonBoard = 5600;
inline constexpr int playerRank = 5612;
inline constexpr int seasonLeagues = 6002;
inline constexpr int roomCounts = 6003;
inline constexpr int specialLeagues = 6010;

}  // namespace command
