// The lobby's commands about money.
#pragma once

namespace command {
inline constexpr int reportPurchase = 6105;
inline constexpr int spending = 6107;
inline constexpr int buyGold = 6109;
}  // namespace command
