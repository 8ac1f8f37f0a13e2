#pragma once

#include <algorithm>

#include "engine/Types.h"

namespace engine {

// From one node's space to another's, without tilt: what boxes and touches go by.
struct Flat {
  Vec2 x{1, 0}, y{0, 1}, at{};
  Vec2 operator()(Vec2 p) const { return x * p.x + y * p.y + at; }
  Flat operator*(const Flat& inner) const { return {x * inner.x.x + y * inner.x.y, x * inner.y.x + y * inner.y.y, (*this)(inner.at)}; }
};

// The upright rectangle around what was put in.
struct Bounds {
  float left = 1e30f, bottom = 1e30f, right = -1e30f, top = -1e30f;
  void add(Vec2 p) {
    left = std::min(left, p.x), right = std::max(right, p.x);
    bottom = std::min(bottom, p.y), top = std::max(top, p.y);
  }
  template <class To>
  void add(const Rect& r, const To& to) {
    add(to(Vec2{r.x, r.y})), add(to(Vec2{r.right(), r.y})), add(to(Vec2{r.x, r.top()})), add(to(Vec2{r.right(), r.top()}));
  }
  Rect rect() const { return left > right ? Rect{} : Rect{left, bottom, right - left, top - bottom}; }
};

}  // namespace engine
