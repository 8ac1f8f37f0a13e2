#include "Shapes.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Colors.h"
#include "engine/draw/Renderer.h"

namespace engine {
namespace {

constexpr size_t most = 0xffff;  // corners in one draw call

}  // namespace

void Shapes::clear() {
  corners_.clear();
  index_.clear();
}

void Shapes::rect(Rect r, Color c) {
  polygon({{{r.x, r.y}, {}, c}, {{r.right(), r.y}, {}, c}, {{r.right(), r.top()}, {}, c}, {{r.x, r.top()}, {}, c}});
}

void Shapes::outline(Rect r, float line, Color c) {
  rect({r.x, r.y, r.w, line}, c);
  rect({r.x, r.top() - line, r.w, line}, c);
  rect({r.x, r.y + line, line, r.h - 2 * line}, c);
  rect({r.right() - line, r.y + line, line, r.h - 2 * line}, c);
}

void Shapes::disc(Vec2 p, float r, Color c) { segment(p, p, r, c); }

void Shapes::segment(Vec2 a, Vec2 b, float r, Color c) {
  const float along = heading(b - a);
  const int steps = std::clamp(int(r), 8, 48);  // in each half circle
  std::vector<Corner> inner, outer;
  for (int end : {0, 1})
    for (int i = 0; i <= steps; ++i) {
      const Vec2 out = toward(along + 90 - 180.f * (float(i) / float(steps) - float(end)));
      inner.push_back({(end ? a : b) + out * r, -out, c});
      outer.push_back({(end ? a : b) + out * r, out, {c.r, c.g, c.b, 0}});
    }
  polygon(inner);
  rim(outer);
}

// `edge` has the corners of a convex outline, in order.
void Shapes::polygon(const std::vector<Corner>& edge) {
  const size_t first = corners_.size();
  if (first + edge.size() > most) return;
  corners_.insert(corners_.end(), edge.begin(), edge.end());
  for (size_t i = 2; i < edge.size(); ++i) triangle(first, first + i - 1, first + i);
}

// Adds an edge that fades out around the polygon that was added last, so that round shapes look smooth.
void Shapes::rim(const std::vector<Corner>& outer) {
  const size_t first = corners_.size(), count = outer.size();
  if (first < count || first + count > most) return;
  corners_.insert(corners_.end(), outer.begin(), outer.end());
  for (size_t i = 0; i < count; ++i) {
    const size_t next = (i + 1) % count;
    triangle(first - count + i, first + i, first + next);
    triangle(first - count + i, first + next, first - count + next);
  }
}

void Shapes::triangle(size_t a, size_t b, size_t c) {
  for (size_t corner : {a, b, c}) index_.push_back(uint16_t(corner));
}

void Shapes::draw(Renderer& r) {
  const Transform& to = world();
  const float halfPixel = 0.5f / std::max(0.01f, std::hypot(to.m[0][0], to.m[1][0]));
  std::vector<Vertex> v;
  v.reserve(corners_.size());
  for (const auto& [at, out, c] : corners_) { v.push_back(project(to, at + out * halfPixel, {}, faded(tinted(c, tint()), opacity()))); }
  r.triangles(v, index_, {});
}

}  // namespace engine
