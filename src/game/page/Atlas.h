#pragma once

#include "core/Words.h"

// A part of the sheet that holds most of what lies on the pitch.
inline Art atlas(Rect region) { return {"game/atlas.png", region}; }
