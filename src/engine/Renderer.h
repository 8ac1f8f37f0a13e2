#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Texture.h"
#include "Transform.h"
#include "Types.h"

namespace engine {

class Node;
class Sprite;

struct Vertex {
  float x, y, w, u, v;  // screen pixels; w = 1 unless tilted
  Color color;          // not premultiplied
};
struct Paint {
  Texture* texture = nullptr;
  Blend blend = Blend::Normal;
  const Sprite* effect = nullptr;  // whose shader and values to use
};

// A point of a node's own space as the renderer takes it, the tilt counted in; u and v count from the top left, 0 to 1.
Vertex project(const Transform& world, Vec2 own, Vec2 uv, Color c);

// Joins neighbours with an equal Paint into one draw call.
class Renderer {
 public:
  virtual ~Renderer() = default;
  virtual void quad(const Node& n, Rect content, Rect uv, const Paint& p) = 0;  // drops what is off screen
  virtual void triangles(const std::vector<Vertex>& v, const std::vector<uint16_t>& index, const Paint& p) = 0;
  virtual bool sees(const Transform& world, Rect own) const = 0;  // false: all of it is off screen or clipped away
  virtual void clip(Rect screen) = 0;
  virtual void clip(const Sprite& shape, float alphaAbove, const Node* space = nullptr) = 0;  // the shape's place is read in that space
  virtual void unclip() = 0;
};

}  // namespace engine
