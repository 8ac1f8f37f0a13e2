#include "TextLayout.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>
#include <limits>

#include "Font.h"

namespace engine {

namespace {

constexpr float unlimited = std::numeric_limits<float>::infinity();
constexpr float slack = 1e-4f;  // a text fits into its own measured width
constexpr uint32_t invisible = 0x2060, broken = 0xfffd;

bool isSpace(uint32_t c) { return c == ' ' || c == 0x3000 || c == 0x200b; }

// What may follow the first byte of a letter in UTF-8. The limits of the second byte keep out overlong forms and surrogates.
struct Utf8Form {
  uint32_t firstLead, lastLead;
  size_t more;
  uint32_t secondLow = 0x80, secondHigh = 0xbf;
};
constexpr Utf8Form utf8Forms[] = {
    {0xc2, 0xdf, 1}, {0xe0, 0xe0, 2, 0xa0, 0xbf}, {0xe1, 0xec, 2}, {0xed, 0xed, 2, 0x80, 0x9f},
    {0xee, 0xef, 2}, {0xf0, 0xf0, 3, 0x90, 0xbf}, {0xf1, 0xf3, 3}, {0xf4, 0xf4, 3, 0x80, 0x8f},
};

// Takes one code point from the front, at least one byte. Invalid UTF-8 gives the replacement character.
uint32_t takeLetter(std::string_view& s) {
  const uint32_t lead = uint8_t(s.front());
  s.remove_prefix(1);
  if (lead < 0x80) return lead;
  const auto* form = std::ranges::find_if(utf8Forms, [lead](const Utf8Form& f) { return lead >= f.firstLead && lead <= f.lastLead; });
  if (form == std::end(utf8Forms)) return broken;

  uint32_t c = lead & (0x3fu >> form->more);
  for (size_t i = 0; i < form->more; ++i) {
    const uint32_t next = s.empty() ? 0 : uint8_t(s.front());
    const bool fits = i == 0 ? next >= form->secondLow && next <= form->secondHigh : (next & 0xc0) == 0x80;
    if (!fits) return broken;
    c = c << 6 | (next & 0x3f);
    s.remove_prefix(1);
  }
  return c;
}

float shareBefore(Align a) {
  if (a == Align::Start) return 0;
  return a == Align::Center ? 0.5f : 1;
}

uint32_t shownAs(uint32_t c) {
  if (c == '\n' || c == 0x2028 || c == 0x2029) return '\n';
  if (c == '\t') return ' ';
  return c < 0x20 || (c >= 0x7f && c < 0xa0) ? invisible : c;
}

// Whether a character stays in the font of the letter before if possible, as spaces, accents and invisible signs do.
bool leans(uint32_t c) {
  if (c < 0x300) return isSpace(c);
  switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
    case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
      return true;
    default:
      return isSpace(c);
  }
}

hb_script_t scriptOf(uint32_t c) {
  if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z')) return HB_SCRIPT_LATIN;
  if (c < 0x80) return HB_SCRIPT_COMMON;
  const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
  return script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_UNKNOWN ? HB_SCRIPT_COMMON : script;
}

bool joins(uint32_t script) {
  static constexpr hb_script_t apart[] = {HB_SCRIPT_COMMON, HB_SCRIPT_LATIN,    HB_SCRIPT_CYRILLIC, HB_SCRIPT_GREEK,
                                          HB_SCRIPT_HAN,    HB_SCRIPT_HANGUL,   HB_SCRIPT_HIRAGANA, HB_SCRIPT_KATAKANA,
                                          HB_SCRIPT_HEBREW, HB_SCRIPT_ARMENIAN, HB_SCRIPT_GEORGIAN, HB_SCRIPT_THAI};
  return std::find(std::begin(apart), std::end(apart), script) == std::end(apart);
}

// Fills in the levels of one paragraph; true if it runs from right to left.
bool findLevels(const uint32_t* text, int count, int8_t* levels) {
  if (std::none_of(text, text + count, [](uint32_t c) { return c >= 0x590; })) return false;
  std::vector<FriBidiCharType> types(size_t(count), 0);
  std::vector<FriBidiBracketType> brackets(size_t(count), 0);
  fribidi_get_bidi_types(text, count, types.data());
  fribidi_get_bracket_types(text, count, types.data(), brackets.data());
  FriBidiParType base = FRIBIDI_PAR_ON;
  if (!fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &base, levels)) std::fill_n(levels, count, int8_t(0));
  return FRIBIDI_IS_RTL(base);
}

}  // namespace

void TextLayout::shape(std::string_view utf8, std::string_view font) {
  font_ = &Font::named(font);
  shaped_.clear();
  runs_.clear();
  paragraphs_.clear();
  decode(utf8);
  letters_.assign(text_.size(), {});
  std::vector<int8_t> levels(text_.size(), 0);
  const int count = int(text_.size());
  for (int first = 0; first <= count;) {
    const int end = int(std::find(text_.begin() + first, text_.end(), uint32_t('\n')) - text_.begin());
    paragraphs_.push_back({first, end, findLevels(text_.data() + first, end - first, levels.data() + first)});
    shapeParagraph(paragraphs_.back(), levels);
    first = end + 1;
  }
}

void TextLayout::decode(std::string_view utf8) {
  text_.clear();
  while (!utf8.empty()) text_.push_back(shownAs(takeLetter(utf8)));
}

void TextLayout::shapeParagraph(const Paragraph& p, const std::vector<int8_t>& levels) {
  const Font* font = font_;
  uint32_t script = HB_SCRIPT_COMMON;
  int first = p.first;
  for (int i = p.first; i < p.end; ++i) {
    const uint32_t c = text_[size_t(i)];
    // Accents and strokes (to U+036F) may come from another font, because the packaged text fonts lack many of them.
    const Font* next = leans(c) && (font->has(c) || c >= 0x370) ? font : &font_->holding(c);
    const hb_script_t own = scriptOf(c);
    const bool otherScript = own != HB_SCRIPT_COMMON && script != HB_SCRIPT_COMMON && own != script;
    if (i > first && (next != font || otherScript || levels[size_t(i)] != levels[size_t(first)])) {
      shapeRun(*font, first, i, levels[size_t(first)], script);
      first = i;
      script = HB_SCRIPT_COMMON;
    }
    font = next;
    if (own != HB_SCRIPT_COMMON) script = own;
  }
  if (p.end > first) shapeRun(*font, first, p.end, levels[size_t(first)], script);
}

void TextLayout::shapeRun(const Font& font, int first, int end, int level, uint32_t script) {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_add_codepoints(buffer, text_.data(), int(text_.size()), unsigned(first), end - first);
  hb_buffer_set_direction(buffer, level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_script(buffer, hb_script_t(script));
  const bool joined = joins(script);
  // Without ligatures, each letter keeps its own colour, and the Turkish i its dot.
  const hb_feature_t apart{HB_TAG('l', 'i', 'g', 'a'), 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
  hb_shape(font.shaper(), buffer, &apart, joined ? 0 : 1);

  unsigned count = 0;
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* at = hb_buffer_get_glyph_positions(buffer, &count);
  const int firstGlyph = int(shaped_.size());
  for (int i = first; i < end; ++i) letters_[size_t(i)].starts = i == first;
  for (unsigned i = 0; i < count; ++i) {
    const float unit = font.unit();
    const Shaped g{info[i].codepoint, int(info[i].cluster), float(at[i].x_advance) * unit, float(at[i].x_offset) * unit,
                   float(at[i].y_offset) * unit};
    letters_[size_t(g.letter)].advance += g.advance;
    letters_[size_t(g.letter)].starts = true;
    shaped_.push_back(g);
  }
  shareAdvances(first, end);
  runs_.push_back({&font, first, end, firstGlyph, int(shaped_.size()), uint8_t(level), joined});
}

// Letters that are drawn as one glyph share its width equally; marks get none of it.
void TextLayout::shareAdvances(int first, int end) {
  for (int start = first, next; start < end; start = next) {
    for (next = start + 1; next < end && !letters_[size_t(next)].starts;) ++next;
    if (next == start + 1) continue;
    const auto wide = [&](int i) { return i == start || !leans(text_[size_t(i)]); };
    int count = 0;
    for (int i = start; i < next; ++i) count += wide(i);
    const float share = letters_[size_t(start)].advance / float(count);
    for (int i = start; i < next; ++i) letters_[size_t(i)].advance = wide(i) ? share : 0;
  }
}

float TextLayout::advance(int first, int end) const {
  float sum = 0;
  for (int i = first; i < end; ++i) sum += letters_[size_t(i)].advance;
  return sum;
}

float TextLayout::widest() const {
  float width = 0;
  for (const Line& l : lines_) width = std::max(width, l.width);
  return width;
}

// False if a word had to be split.
bool TextLayout::breakLines(float width) {
  lines_.clear();
  bool whole = true;
  for (const Paragraph& p : paragraphs_) whole &= breakParagraph(p, width * (1 + slack));
  return whole;
}

bool TextLayout::breakParagraph(const Paragraph& p, float width) {
  bool whole = true;
  int start = p.first, wordEnd = start, nextWord = start;  // the last place for a break
  float x = 0;
  for (int i = start; i < p.end; ++i) {
    x += letters_[size_t(i)].advance;
    if (isSpace(text_[size_t(i)])) {
      if (i > start && !isSpace(text_[size_t(i) - 1])) wordEnd = i;
      nextWord = i + 1;
      continue;
    }
    if (x <= width) continue;
    const bool between = wordEnd > start;
    whole &= between;
    if (!between && (i == start || !letters_[size_t(i)].starts)) continue;
    const int end = between ? wordEnd : i;
    lines_.push_back({start, end, between ? nextWord : i, p.toLeft, advance(start, end)});
    start = wordEnd = nextWord = lines_.back().next;
    i = start - 1;
    x = 0;
  }
  lines_.push_back({start, p.end, p.end + 1, p.toLeft, std::min(advance(start, p.end), width)});  // spaces may hang over
  return whole;
}

// Keeps the number of lines, but makes them about equally long, so that no single word is left over for the last one.
void TextLayout::evenLines(float width) {
  const size_t count = lines_.size();
  float narrow = width / 2;
  for (int i = 0; i < 8; ++i) {
    const float middle = (narrow + width) / 2;
    if (breakLines(middle) && lines_.size() == count)
      width = middle;
    else
      narrow = middle;
  }
  breakLines(width);
}

bool TextLayout::holds(const TextStyle& style, float scale, bool wholeWords) {
  const float em = em_ * scale;
  const bool whole = breakLines(style.wrap && style.box.x > 0 && em > 0 ? style.box.x / em : unlimited);
  return (whole || !wholeWords) && (style.box.x <= 0 || widest() * em <= style.box.x * (1 + 2 * slack)) &&
         (style.box.y <= 0 || float(lines_.size()) * lineHeight_ * scale <= style.box.y * (1 + slack));
}

float TextLayout::largestScale(const TextStyle& style, bool wholeWords) {
  if (holds(style, 1, wholeWords)) return 1;
  float low = 0, high = 1;
  for (int i = 0; i < 12; ++i) {
    const float middle = (low + high) / 2;
    if (holds(style, middle, wholeWords))
      low = middle;
    else
      high = middle;
  }
  return low;
}

void TextLayout::fit(const TextStyle& style) {
  em_ = std::isfinite(style.size) ? std::max(0.f, style.size) : 0;
  lineHeight_ = font_->lineHeight() * em_ + (em_ > 0 ? style.lineGap : 0);
  scale_ = 1;
  if (style.shrink) {
    scale_ = largestScale(style, true);
    if (scale_ < 0.5f) scale_ = std::max(scale_, largestScale(style, false));  // splits a very long word instead
  }
  if (holds(style, scale_, false) && style.h == Align::Center && lines_.size() > paragraphs_.size()) evenLines(widest());
  const float width = widest() * em_ * scale_;
  if (style.maxWidth > 0 && width > style.maxWidth) scale_ *= style.maxWidth / width;
  em_ *= scale_;
  place(style);
}

void TextLayout::place(const TextStyle& style) {
  const float height = lineHeight() * float(lines_.size());
  const float block = widest();
  size_ = {style.box.x > 0 ? style.box.x : block * em_, style.box.y > 0 ? style.box.y : height};

  float top = size_.y - (size_.y - height) * shareBefore(style.v);
  placed_.clear();
  for (Line& line : lines_) {
    const float air = lineHeight() - font_->lineHeight() * em_;
    const float ragged = style.h == Align::Start && line.toLeft ? (block - line.width) * em_ : 0;  // such lines begin on the right
    line.at = {(size_.x - line.width * em_) * shareBefore(style.h) + ragged, top - air / 2 - font_->ascent() * em_};
    top -= lineHeight();
    placeGlyphs(line);
  }
}

void TextLayout::placeGlyphs(const Line& line) {
  Vec2 pen = line.at;
  for (const Piece& p : pieces(line)) {
    const float swell = std::clamp((font_->weight() - p.run->font->weight()) * 6e-5f, 0.f, 0.03f);
    bool follows = false;
    for (int i = p.run->firstGlyph; i < p.run->endGlyph; ++i) {
      const Shaped& g = shaped_[size_t(i)];
      if (g.letter < p.first || g.letter >= p.end) continue;
      const bool space = isSpace(text_[size_t(g.letter)]);
      const Vec2 at{pen.x + g.x * em_, pen.y};
      if (!space) placed_.push_back({p.run->font, g.id, g.letter, follows, follows && p.run->joined, at, g.y * em_, swell});
      pen.x += g.advance * em_;
      follows = !space;
    }
  }
}

std::vector<TextLayout::Piece> TextLayout::pieces(const Line& line) const {
  std::vector<Piece> list;
  int top = 0;
  for (const Run& r : runs_) {
    const int first = std::max(r.first, line.first), end = std::min(r.end, line.end);
    if (first >= end) continue;
    list.push_back({&r, first, end});
    top = std::max(top, int(r.level));
  }
  for (int level = top; level > 0; --level) {
    const auto deep = [&](const Piece& p) { return p.run->level >= level; };
    for (auto from = std::ranges::find_if(list, deep); from != list.end();) {
      const auto to = std::find_if_not(from, list.end(), deep);
      std::reverse(from, to);
      from = std::find_if(to, list.end(), deep);
    }
  }
  return list;
}

Rect TextLayout::ink() const {
  if (lines_.empty()) return {};
  float left = unlimited, right = -unlimited;
  for (const Line& l : lines_) {
    left = std::min(left, l.at.x);
    right = std::max(right, l.at.x + l.width * em_);
  }
  const float height = lineHeight() * float(lines_.size());
  const float top = lines_.front().at.y + font_->ascent() * em_;
  return {left, top - height, right - left, height};
}

Vec2 TextLayout::caret(int count) const {
  count = std::clamp(count, 0, letters());
  const auto after = std::find_if(lines_.begin(), lines_.end(), [&](const Line& l) { return count < l.next; });
  const Line& line = after == lines_.end() ? lines_.back() : *after;
  const float y = line.at.y + (font_->ascent() - font_->lineHeight() / 2) * em_;
  const float start = line.at.x + (line.toLeft ? line.width * em_ : 0), end = line.at.x + (line.toLeft ? 0 : line.width * em_);
  if (count <= line.first) return {start, y};
  float x = line.at.x;
  for (const Piece& p : pieces(line)) {
    const float width = advance(p.first, p.end) * em_, written = advance(p.first, count) * em_;
    if (count > p.first && count <= p.end) return {x + (p.run->level & 1 ? width - written : written), y};
    x += width;
  }
  return {end, y};
}

}  // namespace engine
