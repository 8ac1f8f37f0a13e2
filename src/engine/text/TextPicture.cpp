#include "TextPicture.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "GlyphSheet.h"
#include "engine/Clock.h"
#include "engine/Node.h"
#include "engine/draw/Colors.h"
#include "engine/draw/GlTexture.h"

namespace engine {

namespace {

bool same(const Transform& a, const Transform& b) { return std::equal(&a.m[0][0], &a.m[0][0] + 12, &b.m[0][0]) && a.tilted == b.tilted; }

bool upright(const Transform& t) {
  return !t.tilted && t.m[0][1] == 0 && t.m[1][0] == 0 && t.m[0][0] > 0 && std::abs(t.m[0][0] - t.m[1][1]) < 1e-4f * t.m[0][0];
}

float enlargement(const Transform& t) {
  return std::max(std::hypot(t.m[0][0], t.m[1][0], t.m[2][0]), std::hypot(t.m[0][1], t.m[1][1], t.m[2][1]));
}

// Small letters need finer steps to stand evenly.
float placesInAPixel(float fontSize) {
  if (fontSize < 20) return 4;
  return fontSize < 48 ? 2 : 1;
}

Rect grown(Rect r, float by) { return {r.x - by, r.y - by, r.w + 2 * by, r.h + 2 * by}; }

}  // namespace

void TextPicture::draw(Renderer& r, const Node& node, const TextLayout& layout, const TextStyle& style, const Colors& colors) {
  const Vec2 corner = -(node.anchor() * node.size());
  Rect ink = layout.ink();
  ink = {ink.x + corner.x, ink.y + corner.y, ink.w, ink.h};
  if (!r.sees(node.world(), grown(ink, layout.lineHeight() / 2 + style.outline + style.shadow.length()))) return;
  if (!keep(node)) build(layout, style, colors);
  for (size_t i = 0; i < used_; ++i) r.triangles(batches_[i].corners, batches_[i].index, {batches_[i].texture});
}

// Whether all is as it was drawn before, or has only slid along.
bool TextPicture::keep(const Node& node) {
  const Transform& world = node.world();
  const Vec2 corner = -(node.anchor() * node.size()), way = world.flat({}) - world_.flat({});
  const double now = seconds();
  const bool stays = same(world, world_);
  const bool moves = !stays && now > time_ && now - time_ < 0.2;
  for (int i : {0, 1}) world_.m[i][3] = world.m[i][3];
  const bool slides = moves && !world.tilted && same(world, world_);
  const bool kept = (stays || slides) && moves == moves_ && corner == corner_ && node.tint() == tint_ && node.opacity() == opacity_ &&
                    edition_ == GlyphSheet::get().edition();
  if (kept && slides) slide(way);
  time_ = now;
  world_ = world;
  moves_ = moves;
  corner_ = corner;
  tint_ = node.tint();
  opacity_ = node.opacity();
  return kept;
}

void TextPicture::slide(Vec2 way) {
  for (size_t i = 0; i < used_; ++i) {
    for (Vertex& v : batches_[i].corners) {
      v.x += way.x;
      v.y += way.y;
    }
  }
}

void TextPicture::build(const TextLayout& layout, const TextStyle& style, const Colors& colors) {
  edition_ = GlyphSheet::get().edition();
  used_ = 0;
  em_ = layout.em();
  chooseSize();
  if (size_ < 0.5f) return;
  const float outline = style.outline * layout.scale();
  const auto silhouette = [&](Vec2 shift, Color c) {
    if (c.a) add(layout.glyphs(), {shift, outline, c.a < 255}, [c = faded(c, opacity_)](int) { return c; });
  };
  silhouette(style.shadow * layout.scale(), style.shadowColor);
  if (outline > 0) silhouette({}, style.outlineColor);
  add(layout.glyphs(), {{}, 0, false}, [&](int letter) {
    const Color own = size_t(letter) < colors.size() ? colors[size_t(letter)].value_or(style.color) : style.color;
    return faded(tinted(own, tint_), opacity_);
  });
}

// Chooses the size of the letter pictures, which is exact at rest. During a motion they are kept until they would look poor; a popup that
// opens gets those of its final size.
void TextPicture::chooseSize() {
  const float wanted = em_ * enlargement(world_);
  if (!moves_) {
    size_ = wanted;
  } else if (wanted < size_ * 0.6f || wanted > size_ * 1.3f) {
    size_ = wanted < em_ * 1.3f ? em_ : wanted * 1.2f;
  }
  size_ = std::min(size_, GlyphSheet::largest);
  snaps_ = !moves_ && upright(world_) && size_ == wanted;
}

template <class F>
void TextPicture::add(const std::vector<Glyph>& glyphs, const Layer& layer, F colorOf) {
  const Glyph* end = glyphs.data() + glyphs.size();
  for (const Glyph *first = glyphs.data(), *next = first; first != end; first = next) {
    const Color color = colorOf(first->letter);
    // Draws see-through letters that touch as one, because the places where they overlap would show.
    const auto together = [&](const Glyph& g) {
      return g.follows && (g.joined || (layer.seeThrough && layer.outline > 0)) && colorOf(g.letter) == color &&
             (g.at.x - first->at.x) * size_ / em_ < GlyphSheet::widest;
    };
    while (++next != end && together(*next)) {}
    addStamp(first, next, layer, color);
  }
}

void TextPicture::addStamp(const Glyph* first, const Glyph* end, const Layer& layer, Color color) {
  static std::vector<GlyphSheet::Part> parts;
  const float detail = size_ / em_;  // letter pixels in one unit
  const Vec2 origin = first->at + corner_ + layer.shift;
  Vec2 pixel = world_.flat(origin);
  float inset = 0;
  if (snaps_) {
    const float places = placesInAPixel(size_);
    const float x = std::round(pixel.x * places) / places;
    pixel = {std::floor(x), std::round(pixel.y)};
    inset = x - pixel.x;
  }
  parts.clear();
  for (const Glyph* g = first; g != end; ++g) {
    parts.push_back({g->id, int(std::lround(((g->at.x - first->at.x) * detail + inset) * 64)), int(std::lround(g->rise * detail * 64))});
  }
  const GlyphSheet::Stamp& stamp = GlyphSheet::get().stamp(*first->font, size_, layer.outline * detail + first->swell * size_, parts);
  if (!stamp.texture) return;

  Batch& batch = batchFor(stamp.texture);
  const auto base = uint16_t(batch.corners.size());
  for (const Vec2 c : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {  // clockwise from the upper left
    const Vec2 from{float(stamp.left) + c.x * float(stamp.w), float(stamp.top) - c.y * float(stamp.h)};
    const Vec2 uv{stamp.uv.x + c.x * stamp.uv.w, stamp.uv.y + c.y * stamp.uv.h};
    if (snaps_) {
      batch.corners.push_back({pixel.x + from.x, pixel.y + from.y, 1, uv.x, uv.y, color});
    } else {
      batch.corners.push_back(project(world_, origin + from / detail, uv, color));
    }
  }
  for (const int i : {0, 1, 2, 0, 2, 3}) batch.index.push_back(uint16_t(base + i));
}

TextPicture::Batch& TextPicture::batchFor(SheetTexture* texture) {
  if (used_ > 0 && batches_[used_ - 1].texture == texture && batches_[used_ - 1].corners.size() < 65000) return batches_[used_ - 1];
  if (used_ == batches_.size()) batches_.emplace_back();
  Batch& batch = batches_[used_++];
  batch.texture = texture;
  batch.corners.clear();
  batch.index.clear();
  return batch;
}

}  // namespace engine
