#pragma once
// The other commands about skills are in core/Commands.h, because offline play answers them, too.

#include "core/Commands.h"

namespace command {
inline constexpr int skillVideoWatched = 7513;
inline constexpr int robotSkills = 7518;
}  // namespace command
