#include "GlyphInk.h"

#include <ft2build.h>

#include <algorithm>
#include <cmath>

#include "Font.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace engine {

namespace {
// Free of branches, so that the compiler takes several pixels at once.
float lesser(float a, float b) { return (a + b - std::abs(a - b)) / 2; }
float positive(float a) { return (a + std::abs(a)) / 2; }
}  // namespace

// Flattens curves to lines that stay within a twentieth of a pixel.
struct GlyphInk::Pen {
  std::vector<Stroke>& strokes;
  Vec2 origin, at{};

  Vec2 point(const FT_Vector* v) const { return origin + Vec2{float(v->x), float(v->y)} / 64; }
  void line(Vec2 to) {
    strokes.push_back({at, to});
    at = to;
  }
  template <class F>
  void curve(float bend, F where) {
    const int parts = std::clamp(int(std::ceil(std::sqrt(bend / 0.05f))), 1, 100);
    for (int i = 1; i <= parts; ++i) line(where(float(i) / float(parts)));
  }
  static int moveTo(const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.at = p.point(to);
    return 0;
  }
  static int lineTo(const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    p.line(p.point(to));
    return 0;
  }
  static int conicTo(const FT_Vector* control, const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    const Vec2 a = p.at, b = p.point(control), c = p.point(to);
    p.curve((a - 2 * b + c).length() / 4, [=](float t) { return (1 - t) * (1 - t) * a + 2 * t * (1 - t) * b + t * t * c; });
    return 0;
  }
  static int cubicTo(const FT_Vector* control1, const FT_Vector* control2, const FT_Vector* to, void* pen) {
    auto& p = *static_cast<Pen*>(pen);
    const Vec2 a = p.at, b = p.point(control1), c = p.point(control2), d = p.point(to);
    const float bend = std::max((a - 2 * b + c).length(), (b - 2 * c + d).length()) * 0.75f;
    p.curve(bend, [=](float t) {
      const float s = 1 - t;
      return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
    });
    return 0;
  }
};

void GlyphInk::add(const Font& font, uint32_t glyph, float size, Vec2 at) {
  FT_Face face = font.outlines();
  if (!face) return;
  FT_Set_Char_Size(face, 0, std::lround(size * 64), 0, 0);
  // Light hinting moves level strokes onto whole pixels and leaves all widths alone.
  if (FT_Load_Glyph(face, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) || face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return;
  const FT_Outline_Funcs pens{Pen::moveTo, Pen::lineTo, Pen::conicTo, Pen::cubicTo, 0, 0};
  Pen pen{strokes_, at};
  FT_Outline_Decompose(&face->glyph->outline, &pens, &pen);
}

const GlyphInk::Picture& GlyphInk::picture(float swell) {
  frame(swell);
  const auto pixels = size_t(picture_.w) * size_t(picture_.h);
  area_.assign(pixels + 2, 0);
  for (const Stroke& s : strokes_) fill(s);
  if (swell > 0) {
    const float reach = swell + 1;
    distance_.assign(pixels, reach * reach);
    for (const Stroke& s : strokes_) measure(s, reach);
  }
  picture_.alpha.resize(pixels);
  for (size_t i = 0, row = size_t(picture_.w); i < pixels; i += row) {
    float sum = 0;
    for (size_t x = i; x < i + row; ++x) {
      sum += area_[x];
      float cover = std::min(std::abs(sum), 1.f);
      if (swell > 0) cover = std::max(cover, std::clamp(swell + 0.5f - std::sqrt(distance_[x]), 0.f, 1.f));
      picture_.alpha[x] = uint8_t(cover * 255 + 0.5f);
    }
  }
  return picture_;
}

// Sets the picture's size, and moves the strokes into it, with y down.
void GlyphInk::frame(float margin) {
  picture_ = {0, 0, 0, 0, std::move(picture_.alpha)};
  if (strokes_.empty()) return;
  Vec2 low = strokes_.front().to, high = low;
  for (const Stroke& s : strokes_) {
    low = {std::min(low.x, s.to.x), std::min(low.y, s.to.y)};
    high = {std::max(high.x, s.to.x), std::max(high.y, s.to.y)};
  }
  picture_.left = int(std::floor(low.x - margin));
  picture_.top = int(std::ceil(high.y + margin));
  picture_.w = int(std::ceil(high.x + margin)) - picture_.left + 1;
  picture_.h = picture_.top - int(std::floor(low.y - margin));
  const Vec2 corner{float(picture_.left), float(picture_.top)};
  for (Stroke& s : strokes_) {
    for (Vec2* p : {&s.from, &s.to}) *p = {p->x - corner.x, corner.y - p->y};
  }
}

void GlyphInk::fill(Stroke s) {
  if (s.from.y == s.to.y) return;
  const float sign = s.from.y < s.to.y ? 1.f : -1.f;
  if (sign < 0) std::swap(s.from, s.to);
  const float slope = (s.to.x - s.from.x) / (s.to.y - s.from.y);
  for (int y = int(s.from.y); float(y) < s.to.y; ++y) {
    const float y0 = std::max(s.from.y, float(y)), y1 = std::min(s.to.y, float(y + 1));
    fillRow(&area_[size_t(y) * size_t(picture_.w)], s.from.x + slope * (y0 - s.from.y), s.from.x + slope * (y1 - s.from.y),
            sign * (y1 - y0));
  }
}

void GlyphInk::fillRow(float* row, float x0, float x1, float height) {
  if (x0 > x1) std::swap(x0, x1);
  const int first = std::max(0, int(x0)), last = std::min(int(x1), picture_.w - 1);
  for (int x = first; x <= last; ++x) {
    const float a = std::max(x0, float(x)), b = std::min(x1, float(x + 1));
    const float part = first == last ? height : height * (b - a) / (x1 - x0);
    const float right = part * ((a + b) / 2 - float(x));
    row[x] += part - right;
    row[x + 1] += right;
  }
}

void GlyphInk::measure(Stroke s, float reach) {
  const Vec2 d = s.to - s.from;
  const float square = d.x * d.x + d.y * d.y, scale = square > 0 ? 1 / square : 0;
  const int left = std::max(0, int(std::min(s.from.x, s.to.x) - reach)),
            right = std::min(picture_.w, int(std::max(s.from.x, s.to.x) + reach) + 1);
  const int top = std::max(0, int(std::min(s.from.y, s.to.y) - reach)),
            bottom = std::min(picture_.h, int(std::max(s.from.y, s.to.y) + reach) + 1);
  for (int y = top; y < bottom; ++y) {
    float* row = &distance_[size_t(y) * size_t(picture_.w)];
    const float py = float(y) + 0.5f - s.from.y;
    for (int x = left; x < right; ++x) {
      const float px = float(x) + 0.5f - s.from.x;
      const float t = lesser(positive((px * d.x + py * d.y) * scale), 1);
      const float qx = px - t * d.x, qy = py - t * d.y;
      row[x] = lesser(row[x], qx * qx + qy * qy);
    }
  }
}

}  // namespace engine
