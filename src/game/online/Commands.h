#pragma once

#include "core/Commands.h"

// What the match page and the servers say to each other.
namespace command {

inline constexpr int searchRange = 301, matchServerAssigned = 305, opponentToSimulate = 306;

inline constexpr int allConnected = 5515, matchPlayers = 5505, playerData = 5603, ready = 5503, everyoneReady = 5504;
inline constexpr int matchSettings = 5508, opponentLeft = 5502;

inline constexpr int emote = 5004, matchChat = 5005, watchers = 5516;

inline constexpr int playerRank = 5612, leaveMatch = 5622;
inline constexpr int rematchAsk = 5614, rematchAsked = 5615, rematchDecline = 5616, rematchDeclined = 5617;
inline constexpr int rematchAccept = 5618, rematchWithdraw = 5619, rematchAgreed = 5620;

}  // namespace command
