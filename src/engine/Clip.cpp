#include "Clip.h"

namespace engine {

Clip::Clip(Ref<Sprite> shape, float alphaAbove) : shape_(std::move(shape)), alphaAbove_(alphaAbove) {}

void Clip::deadBands(float top, float bottom) {
  top_ = top;
  bottom_ = bottom;
}

bool Clip::reaches(Vec2 screen) const {
  Rect open = shape_->box();
  open.y += bottom_;
  open.h -= bottom_ + top_;
  return open.contains(toLocal(screen));
}

void Clip::begin(Renderer& r) const { r.clip(*shape_, alphaAbove_, this); }

void Clip::end(Renderer& r) const { r.unclip(); }

}  // namespace engine
