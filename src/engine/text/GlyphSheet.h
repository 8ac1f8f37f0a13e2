#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "GlyphInk.h"

namespace engine {

class Font;
class SheetTexture;

// The pictures of letters that all text shares, packed into few textures.
class GlyphSheet {
 public:
  static constexpr float largest = 256;  // font size of a picture; beyond it the picture is stretched
  static constexpr int widest = 500;
  struct Part {  // a letter of the picture
    uint32_t glyph;
    int x, y;  // 64ths of a pixel
  };
  struct Stamp {
    SheetTexture* texture = nullptr;  // null = nothing to see
    Rect uv{};
    int left = 0, top = 0, w = 0, h = 0;  // pixels from the origin to the upper left corner, a clear rim included
  };

  static GlyphSheet& get();
  const Stamp& stamp(const Font& font, float size, float outline, const std::vector<Part>& parts);
  int edition() const { return edition_; }  // a new one = all stamps are gone

 private:
  struct Page {
    std::unique_ptr<SheetTexture> texture;
    int bottom = 0;  // of the lowest shelf
  };
  struct Shelf {
    size_t page;
    int y, height, used;
  };
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::u32string_view s) const { return std::hash<std::u32string_view>()(s); }
  };
  Stamp store(const GlyphInk::Picture& p);
  Shelf& shelfFor(int w, int h);
  void openPage();
  void makeRoom();

  std::unordered_map<std::u32string, Stamp, Hash, std::equal_to<>> stamps_{};
  std::vector<Page> pages_{};
  std::vector<Shelf> shelves_{};
  std::u32string key_{};
  GlyphInk ink_{};
  int edition_ = 1;
  size_t most_ = 4;  // with more pages than this, all letters are drawn anew
  double emptied_ = -1e9;
};

}  // namespace engine
