#pragma once

#include "match/Measures.h"
#include "match/State.h"

// A match on the device is played on the same pitch as a hosted one, but in floats. One field unit is drawn as one 320th of
// the frame's height. x counts from the middle. Side 1 defends the left goal.
inline constexpr float floorLevel = match::floorY;   // of a ball that rolls
inline constexpr float standY = match::groundY;      // of a figure that stands
inline constexpr float goalLine = match::goalLineX;  // in the standard stadium
inline constexpr float keeperX = match::keeperX;     // of a clone in his goal
inline constexpr float stepSeconds = 1 / 60.f;
inline constexpr float noTimeLimit = 10000;  // on the clock of a match that only goals can end

inline constexpr float giantGrowth = match::sizeUpGain;           // added to the scale of a figure that is sized up
inline constexpr int extraTimeSeconds = int(match::plusSeconds);  // what `Item::PlusTime` adds to the clock

inline float crossbarHeight(float goalScale) { return match::barHeight(goalScale); }

inline int otherSide(int side) { return side == 1 ? 2 : 1; }
inline float forward(int side) { return side == 2 ? -1 : 1; }  // the direction in which that side attacks
