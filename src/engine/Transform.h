#pragma once

#include "Types.h"

namespace engine {

// From a node's own space to the screen. The depth counts only below a node that leans back.
struct Transform {
  // Columns: the own x axis, y axis, the axis towards the viewer, the origin; rows: x, y, depth.
  float m[3][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}};
  bool tilted = false;

  Vec2 flat(Vec2 p) const { return {m[0][0] * p.x + m[0][1] * p.y + m[0][3], m[1][0] * p.x + m[1][1] * p.y + m[1][3]}; }
  float depth(Vec2 p) const { return m[2][0] * p.x + m[2][1] * p.y + m[2][3]; }
};

}  // namespace engine
