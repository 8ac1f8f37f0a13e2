// The lobby's commands about teams.
#pragma once

#include "core/Commands.h"

namespace command {
inline constexpr int teamMembership = 8001;
inline constexpr int saveTeam = 8002;
inline constexpr int teamDetail = 8003;
inline constexpr int teamList = 8004;
inline constexpr int teamReward = 8006;
inline constexpr int teamMatchAction = 8007;
inline constexpr int teamMatchesPage = 8008;
inline constexpr int teamMatchesList = 8009;
}  // namespace command
