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

// A point of a node's own space as the renderer takes it, the tilt counted in; u and v count from the top left, 0 to 1.
Vertex project(const Transform& world, Vec2 own, Vec2 uv, Color c);

// Joins neighbours with an equal Paint into one draw call. This one draws nothing: tests listen to what they want to know.
class Renderer {
 public:
  virtual ~Renderer() = default;
  virtual void quad(const Node&, Rect /*content*/, Rect /*uv*/, const Paint&) {}  // drops what is off screen
  virtual void triangles(const std::vector<Vertex>&, const std::vector<uint16_t>& /*index*/, const Paint&) {}
  virtual bool sees(const Transform& /*world*/, Rect /*own*/) const { return true; }  // false: all of it is off screen or clipped away
  virtual void clip(Rect /*screen*/) {}
  virtual void clip(const Sprite& /*shape*/, float /*alphaAbove*/, const Node* /*space*/ = nullptr) {}  // whose place is read in that space
  virtual void unclip() {}
};

}  // namespace engine
