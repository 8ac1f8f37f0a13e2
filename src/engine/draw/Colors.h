#pragma once

#include "engine/Types.h"

namespace engine {

inline uint8_t shade(int part, int of255) { return uint8_t((part * of255 + 127) / 255); }

inline Color tinted(Color c, Color tint) { return {shade(c.r, tint.r), shade(c.g, tint.g), shade(c.b, tint.b), c.a}; }
inline Color faded(Color c, int opacity) { return {c.r, c.g, c.b, shade(c.a, opacity)}; }
inline Color premultiplied(Color c) { return {shade(c.r, c.a), shade(c.g, c.a), shade(c.b, c.a), c.a}; }

}  // namespace engine
