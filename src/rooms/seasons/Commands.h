#pragma once

#include "core/Commands.h"

namespace command {

inline constexpr int seasonLeagues = 6002;
inline constexpr int roomCounts = 6003;
inline constexpr int specialLeagues = 6010;

}  // namespace command
