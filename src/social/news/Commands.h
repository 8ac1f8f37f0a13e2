// The lobby's command for the news board.
#pragma once

#include "core/Commands.h"

namespace command {
inline constexpr int announcements = 5703;  // with a body: a vote
}  // namespace command
