#pragma once

namespace command {
inline constexpr int seasonBoard = 5600;
inline constexpr int champions = 5606;
inline constexpr int lastMatches = 5607;
inline constexpr int playerRank = 5612;
inline constexpr int fanBoard = 6000;
inline constexpr int fanRank = 6001;
}  // namespace command
