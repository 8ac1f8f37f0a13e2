#pragma once

#include <cstdint>
#include <vector>

#include "engine/Types.h"

namespace engine {

class Font;

// The outlines of letters in pixels, y up, and the picture that they give.
class GlyphInk {
 public:
  struct Picture {
    int left = 0, top = 0, w = 0, h = 0;  // from the origin to the upper left corner
    std::vector<uint8_t> alpha{};         // rows from the top
  };
  void clear() { strokes_.clear(); }
  void add(const Font& font, uint32_t glyph, float size, Vec2 at);
  const Picture& picture(float swell = 0);  // also fills everything within `swell` pixels of the letters

 private:
  struct Pen;
  struct Stroke {
    Vec2 from, to;
  };
  void frame(float margin);
  void fill(Stroke s);
  void fillRow(float* row, float x0, float x1, float height);
  void measure(Stroke s, float reach);

  std::vector<Stroke> strokes_{};
  std::vector<float> area_{};      // what each stroke adds to the pixels right of it
  std::vector<float> distance_{};  // squared, from the pixel's centre to the nearest stroke
  Picture picture_{};
};

}  // namespace engine
