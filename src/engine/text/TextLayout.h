#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/Label.h"

namespace engine {

class Font;

// Where the letters of a text stand. Shaping doesn't depend on the font size, so a new size or box costs little. Letters are code points.
class TextLayout {
 public:
  struct Glyph {
    const Font* font;
    uint32_t id;
    int letter;    // the first that it shows
    bool follows;  // in one word with the glyph before
    bool joined;   // and in one stroke
    Vec2 at;       // on the base line; all places count from the lower left
    float rise;    // above it
    float swell;   // how much bolder a letter from a lighter font is drawn, in parts of the font size
  };

  void shape(std::string_view utf8, std::string_view font);
  void fit(const TextStyle& style);

  Vec2 size() const { return size_; }
  Rect ink() const;                       // of all lines, which may leave the box
  float scale() const { return scale_; }  // below 1 where the text was too large
  float em() const { return em_; }
  float lineHeight() const { return lineHeight_ * scale_; }
  int lines() const { return int(lines_.size()); }
  int letters() const { return int(letters_.size()); }
  const std::vector<Glyph>& glyphs() const { return placed_; }
  Vec2 caret(int letters) const;  // after this many letters, at half the line's height

 private:
  struct Letter {
    float advance = 0;   // lengths are parts of the font size until the lines are placed
    bool starts = true;  // not drawn together with the one before
  };
  struct Shaped {
    uint32_t id;
    int letter;
    float advance, x, y;
  };
  struct Run {  // letters of one font, script and direction
    const Font* font;
    int first, end, firstGlyph, endGlyph;
    uint8_t level;  // odd = from right to left
    bool joined;
  };
  struct Paragraph {
    int first, end;
    bool toLeft;
  };
  struct Line {
    int first, end, next;  // the spaces at which it was broken lie between `end` and `next`
    bool toLeft;
    float width;
    Vec2 at{};  // left end on the base line
  };
  struct Piece {  // of a run, in one line
    const Run* run;
    int first, end;
  };

  void decode(std::string_view utf8);
  void shapeParagraph(const Paragraph& p, const std::vector<int8_t>& levels);
  void shapeRun(const Font& font, int first, int end, int level, uint32_t script);
  void shareAdvances(int first, int end);
  bool breakLines(float width);
  bool breakParagraph(const Paragraph& p, float width);
  void evenLines(float width);
  bool holds(const TextStyle& style, float scale, bool wholeWords);
  float largestScale(const TextStyle& style, bool wholeWords);
  void place(const TextStyle& style);
  void placeGlyphs(const Line& line);
  std::vector<Piece> pieces(const Line& line) const;  // from left to right
  float advance(int first, int end) const;
  float widest() const;

  const Font* font_ = nullptr;
  std::vector<uint32_t> text_{};
  std::vector<Letter> letters_{};
  std::vector<Shaped> shaped_{};
  std::vector<Run> runs_{};
  std::vector<Paragraph> paragraphs_{};
  std::vector<Line> lines_{};
  std::vector<Glyph> placed_{};
  Vec2 size_{};
  float em_ = 0, scale_ = 1, lineHeight_ = 0;
};

}  // namespace engine
