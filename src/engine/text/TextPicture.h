#pragma once

#include <optional>
#include <vector>

#include "TextLayout.h"
#include "engine/draw/Renderer.h"

namespace engine {

class SheetTexture;

// A text as it was last drawn. At rest its letters stand on whole pixels, because that is sharpest. While it moves or grows, they move
// smoothly and keep their pictures.
class TextPicture {
 public:
  using Colors = std::vector<std::optional<Color>>;  // of single letters
  void change() { edition_ = 0; }
  void draw(Renderer& r, const Node& node, const TextLayout& layout, const TextStyle& style, const Colors& colors);

 private:
  using Glyph = TextLayout::Glyph;
  struct Batch {
    SheetTexture* texture = nullptr;
    std::vector<Vertex> corners{};
    std::vector<uint16_t> index{};
  };
  struct Layer {
    Vec2 shift;
    float outline;
    bool seeThrough;
  };
  bool keep(const Node& node);
  void slide(Vec2 way);
  void build(const TextLayout& layout, const TextStyle& style, const Colors& colors);
  void chooseSize();
  template <class F>
  void add(const std::vector<Glyph>& glyphs, const Layer& layer, F colorOf);
  void addStamp(const Glyph* first, const Glyph* end, const Layer& layer, Color color);
  Batch& batchFor(SheetTexture* texture);

  Transform world_{};
  Vec2 corner_{};  // lower left of the text in the node's space
  Color tint_{};
  int opacity_ = 0, edition_ = 0;
  bool moves_ = false, snaps_ = false;
  double time_ = -1e9;
  float em_ = 0, size_ = 0;  // font size in the node's space and of the letter pictures
  size_t used_ = 0;          // batches in use; the others keep their memory for later
  std::vector<Batch> batches_{};
};

}  // namespace engine
