#pragma once

#include <string>

#include "engine/Sprite.h"

// The part of a picture that a sprite should draw. Here that is always a rectangle, so there is no outline to work out or keep;
// `in->add<Sprite>(AutoPolygonCache::getPolygonInfo(file, rect))` draws it.
class AutoPolygonCache {
 public:
  static engine::Art getPolygonInfo(std::string file, engine::Rect rect = {}) { return {std::move(file), rect}; }  // {} = all of it
};
