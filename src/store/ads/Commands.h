// The lobby's commands about videos that pay.
#pragma once

namespace command {
inline constexpr int videoForGoldOffer = 7515;
inline constexpr int claimVideoForGold = 7516;
inline constexpr int matchVideoAllowances = 7643;
inline constexpr int claimMatchVideo = 7644;
}  // namespace command
