#pragma once

#include "core/Commands.h"

// What the match page and the servers say to each other.
namespace command {

inline constexpr int searchRange = 301;
inline constexpr int matchServerAssigned = 305;
inline constexpr int opponentToSimulate = 306;

inline constexpr int allConnected = 5515;
inline constexpr int matchPlayers = 5505;
inline constexpr int ready = 5503;
inline constexpr int everyoneReady = 5504;
inline constexpr int matchSettings = 5508;
inline constexpr int opponentLeft = 5502;

inline constexpr int emote = 5004;
inline constexpr int matchChat = 5005;
inline constexpr int watchers = 5516;

inline constexpr int leaveMatch = 5622;
inline constexpr int rematchAsk = 5614;
inline constexpr int rematchAsked = 5615;
inline constexpr int rematchDecline = 5616;
inline constexpr int rematchDeclined = 5617;
inline constexpr int rematchAccept = 5618;
inline constexpr int rematchWithdraw = 5619;
inline constexpr int rematchAgreed = 5620;

}  // namespace command

// Sent as an emote: this number plus how many powers, 1 to 3, the sender has been offered for diamonds.
inline constexpr int diamondNotice = 204;
