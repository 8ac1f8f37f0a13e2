#pragma once

#include "State.h"

// Questions that the match often asks about a state. A timer that is NaN counts as expired.
namespace match {

inline bool isFrozen(const PlayerState& player) { return player.frozenTime > 0; }
inline bool isKnockedOut(const PlayerState& player) { return player.comaTime > 0; }
inline bool isHelpless(const PlayerState& player) { return isFrozen(player) || isKnockedOut(player); }
inline bool isSizedUp(const PlayerState& player) { return player.sizeUpTime > 0; }
inline bool hasClone(const PlayerState& player) { return player.cloneTime > 0; }

inline bool isBallFrozen(const State& state) { return state.ballFreezeTime > 0; }
inline bool isUnderWay(const State& state) { return state.phase == Phase::Play || state.phase == Phase::Pause; }

// The player whose half this is.
inline int defenderAt(double x) { return x >= 0 ? 1 : 0; }

}  // namespace match
