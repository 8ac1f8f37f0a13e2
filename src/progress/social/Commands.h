// The lobby's command about gold for following the game.
#pragma once

namespace command {
inline constexpr int freeGoldStatus = 6017;  // its reply tells of the come-back bonuses, too
}  // namespace command
