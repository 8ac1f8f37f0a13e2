#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/Texture.h"
#include "engine/Transform.h"
#include "engine/Types.h"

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

// Converts a point of a node's own space for the renderer, tilt included. u and v count from the top left, 0 to 1.
Vertex project(const Transform& world, Vec2 own, Vec2 uv, Color c);

// Joins neighbours with an equal Paint into one draw call. This base class draws nothing, so that a test overrides only what it wants to
// know.
class Renderer {
 public:
  virtual ~Renderer() = default;
  virtual void quad(const Node&, Rect /*content*/, Rect /*uv*/, const Paint&) {}  // drops what is off screen
  virtual void triangles(const std::vector<Vertex>&, const std::vector<uint16_t>& /*index*/, const Paint&) {}
  virtual bool sees(const Transform& /*world*/, Rect /*own*/) const { return true; }  // false: all of it is off screen or clipped away
  virtual void clip(Rect /*screen*/) {}
  virtual void clip(const Sprite& /*shape*/, float /*alphaAbove*/, const Node* /*space*/ = nullptr) {}  // the shape is placed in that space
  virtual void unclip() {}
};

}  // namespace engine
