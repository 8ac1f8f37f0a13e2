// The lobby's commands about offers.
#pragma once

namespace command {
inline constexpr int announceBundle = 6120;
}  // namespace command
