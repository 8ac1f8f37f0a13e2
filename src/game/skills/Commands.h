#pragma once
// What the server is asked about skills, beside what offline play answers, too.

#include "core/Commands.h"

namespace command {
inline constexpr int skillVideoWatched = 7513;
inline constexpr int robotSkills = 7518;
}  // namespace command
