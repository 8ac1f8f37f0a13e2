// The upright window that a list or a `Clip` shows its content through.
#pragma once

#include "core/Words.h"

inline Ref<Sprite> clipShape(float width, float height) {
  auto shape = engine::make<Sprite>("empty.png");
  shape->stretch(width, height);
  return shape;
}
