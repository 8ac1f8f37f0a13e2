// The lobby's commands for rankings and match histories.
#pragma once

#include "core/Commands.h"

namespace command {
inline constexpr int champions = 5606;
inline constexpr int lastMatches = 5607;
inline constexpr int fanBoard = 6000;
inline constexpr int fanRank = 6001;
}  // namespace command
