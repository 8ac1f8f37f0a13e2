#pragma once

#include <cstdint>
#include <string_view>

struct FT_FaceRec_;
struct hb_blob_t;
struct hb_font_t;

namespace engine {

// A typeface: what it can write, how to shape with it, and its measures as parts of the font size.
class Font {
 public:
  static const Font& named(std::string_view name);  // by the name that text styles use
  Font(hb_blob_t* data, unsigned index);            // takes the data over
  ~Font();
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;

  bool has(char32_t letter) const;
  const Font& holding(char32_t letter) const;  // itself, or another that can write the letter; itself if none can
  hb_font_t* shaper() const { return shaper_; }
  FT_FaceRec_* outlines() const { return outlines_; }  // null = draws nothing
  float unit() const { return unit_; }                 // of the shaper, as a part of the font size
  float ascent() const { return ascent_; }
  float lineHeight() const { return lineHeight_; }
  float weight() const { return weight_; }  // 400 = regular, 700 = bold
  uint32_t id() const { return id_; }

 private:
  hb_font_t* shaper_ = nullptr;
  FT_FaceRec_* outlines_ = nullptr;
  float unit_ = 0, ascent_ = 0, lineHeight_ = 0, weight_ = 400;
  uint32_t id_ = 0;
};

// If no packaged font has a letter, takes it from the machine's fonts. Off at first, so that tests look the same everywhere.
void useMachineFonts();

}  // namespace engine
