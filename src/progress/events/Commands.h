// The lobby's commands about the timed event.
#pragma once

namespace command {
inline constexpr int runningEvent = 5001;
inline constexpr int completeEvent = 7300;
}  // namespace command
