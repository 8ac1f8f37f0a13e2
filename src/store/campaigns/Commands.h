// The lobby's commands about promotions.
#pragma once

namespace command {
inline constexpr int promotionCode = 5614;
}  // namespace command
