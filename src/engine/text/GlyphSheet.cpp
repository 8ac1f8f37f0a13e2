#include "GlyphSheet.h"

#include <algorithm>
#include <cmath>

#include "Font.h"
#include "engine/App.h"
#include "engine/Clock.h"
#include "engine/draw/GlTexture.h"

namespace engine {

namespace {
constexpr int pageWidth = 1024, pageHeight = 1024;
}

GlyphSheet& GlyphSheet::get() {
  static auto* sheet = new GlyphSheet;  // textures end with the process
  return *sheet;
}

const GlyphSheet::Stamp& GlyphSheet::stamp(const Font& font, float size, float outline, const std::vector<Part>& parts) {
  key_.assign({char32_t(font.id()), char32_t(std::lround(size * 64)), char32_t(std::lround(outline * 64))});
  for (const Part& p : parts) key_.append({char32_t(p.glyph), char32_t(p.x), char32_t(p.y)});
  if (auto known = stamps_.find(std::u32string_view(key_)); known != stamps_.end()) return known->second;
  ink_.clear();
  for (const Part& p : parts) ink_.add(font, p.glyph, size, {float(p.x) / 64, float(p.y) / 64});
  return stamps_.emplace(key_, store(ink_.picture(outline))).first->second;
}

GlyphSheet::Stamp GlyphSheet::store(const GlyphInk::Picture& p) {
  const int w = p.w + 2, h = p.h + 2;
  if (p.w <= 0 || p.h <= 0 || w > pageWidth || h > pageHeight) return {};
  Shelf& shelf = shelfFor(w, h);
  SheetTexture* texture = pages_[shelf.page].texture.get();
  const int x = shelf.used, y = shelf.y;
  shelf.used += w;
  texture->writeAlpha(x + 1, y + 1, p.w, p.h, p.alpha.data());
  return {texture, {float(x) / pageWidth, float(y) / pageHeight, float(w) / pageWidth, float(h) / pageHeight}, p.left - 1, p.top + 1, w, h};
}

// Letters of about the same height stand in a row.
GlyphSheet::Shelf& GlyphSheet::shelfFor(int w, int h) {
  Shelf* best = nullptr;
  for (Shelf& s : shelves_) {
    if (s.height >= h && s.height <= h + h / 4 + 2 && s.used + w <= pageWidth && (!best || s.height < best->height)) best = &s;
  }
  if (best) return *best;
  const int height = std::min((h + 3) / 4 * 4, pageHeight);
  if (pages_.empty() || pages_.back().bottom + height > pageHeight) openPage();
  shelves_.push_back({pages_.size() - 1, pages_.back().bottom, height, 0});
  pages_.back().bottom += height;
  return shelves_.back();
}

void GlyphSheet::openPage() {
  pages_.push_back({std::make_unique<SheetTexture>(pageWidth, pageHeight)});
  if (pages_.size() > most_) post([this] { makeRoom(); });  // between two frames: what is being drawn still needs the old pages
}

void GlyphSheet::makeRoom() {
  if (pages_.size() <= most_) return;
  if (seconds() - emptied_ < 10) {
    most_ *= 2;  // all of it is in use
    return;
  }
  stamps_.clear();
  shelves_.clear();
  pages_.clear();
  emptied_ = seconds();
  ++edition_;
}

}  // namespace engine
