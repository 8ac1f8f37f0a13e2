#pragma once

#include <string>

#include "engine/Sprite.h"

// What of a picture a tight sprite draws. A region is one quad here, so its outline is its rectangle and nothing has to be
// worked out or kept; `in->add<Sprite>(AutoPolygonCache::getPolygonInfo(file, rect))` draws it.
class AutoPolygonCache {
 public:
  static engine::Art getPolygonInfo(std::string file, engine::Rect rect = {}) { return {std::move(file), rect}; }  // {} = all of it
};
