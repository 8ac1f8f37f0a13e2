#pragma once

#include "Sprite.h"

namespace engine {

// Shows its children where the shape's picture is more opaque than the threshold.
class Clip : public Node {
 public:
  explicit Clip(Ref<Sprite> shape, float alphaAbove = 0.5f);
  void deadBands(float top, float bottom);  // parts of the shape's box in which no press reaches the children
  const Sprite& shape() const { return *shape_; }
  bool reaches(Vec2 screen) const;  // whether a press there gets through
  void begin(Renderer& r) const;    // call it before the children are drawn, and `end` after
  void end(Renderer& r) const;

 private:
  Ref<Sprite> shape_;
  float alphaAbove_, top_ = 0, bottom_ = 0;
};

}  // namespace engine
