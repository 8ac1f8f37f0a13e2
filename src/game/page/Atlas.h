#pragma once

#include "core/Words.h"

// A part of the sheet that holds most of what lies on the pitch.
inline Art atlas(Rect region) { return {"game/atlas.png", region}; }

// The balls lie side by side on it, counted from 1.
inline constexpr int ballKinds = 5;
inline constexpr int goldenBall = 5;
inline Rect ballRegion(int kind) { return {81 + 50 * float(kind - 1), 327, 50, 50}; }
