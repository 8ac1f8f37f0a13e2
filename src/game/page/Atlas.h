#pragma once

#include "core/Words.h"

// One of the pictures in the atlas, which has most things that are seen on the pitch.
inline Art atlas(Rect region) { return {"game/atlas.png", region}; }

// The balls are side by side in the atlas, counted from 1.
inline constexpr int ballKinds = 5;
inline constexpr int goldenBall = 5;
inline Rect ballRegion(int kind) { return {81 + 50 * float(kind - 1), 327, 50, 50}; }
