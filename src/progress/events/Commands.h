// The lobby's commands about the timed event.
#pragma once

#include "core/Commands.h"

namespace command {
inline constexpr int runningEvent = 5001;
}  // namespace command
