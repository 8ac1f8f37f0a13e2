#pragma once

#include "core/Words.h"

// A picture over which a glint runs again and again.
class LightedSprite : public Sprite {
 public:
  explicit LightedSprite(Art picture);
  void addLightShader();
  void setProperties(const float (&color)[4], float period);  // a glint every `period` / 1.44 seconds
  void removeLightShader();
};
