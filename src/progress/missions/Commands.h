// The lobby's commands about daily missions.
#pragma once

namespace command {
inline constexpr int missions = 7203;
inline constexpr int assignMissions = 7204;
inline constexpr int collectMissionReward = 7205;
}  // namespace command
