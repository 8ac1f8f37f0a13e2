#include "Font.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>

#include <future>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/Files.h"
#include "engine/Label.h"
#include "engine/files/Missing.h"
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H

namespace engine {

namespace {

struct Name {
  std::string file;
  bool loaded = false;
  const Font* font = nullptr;  // null = missing
};

// Fonts stay for good: labels and the shared letter pictures point to them.
struct Shelf {
  std::map<std::string, Name, std::less<>> names{};
  std::map<std::string, std::unique_ptr<Font>> files{};
  std::map<char32_t, const Font*> borrowed{};  // letters looked for on the machine; null = nowhere
  std::shared_future<FcFontSet*> machine{};    // its fonts
};

Shelf& shelf() {
  static auto* shelf = new Shelf;
  return *shelf;
}

FT_Library freeType() {
  static FT_Library library = [] {
    FT_Library l = nullptr;
    FT_Init_FreeType(&l);
    return l;
  }();
  return library;
}

hb_blob_t* packaged(const std::string& file) {
  auto* bytes = new std::string(readFile(file));
  return hb_blob_create(bytes->data(), unsigned(bytes->size()), HB_MEMORY_MODE_READONLY, bytes,
                        [](void* p) { delete static_cast<std::string*>(p); });
}

// Null if the file is missing or no font.
const Font* load(const std::string& key, hb_blob_t* (*read)(const std::string&), const std::string& file, unsigned index = 0) {
  auto [at, isNew] = shelf().files.try_emplace(key);
  if (isNew) {
    at->second = std::make_unique<Font>(read(file), index);
    if (!at->second->outlines()) reportMissing("font", file);
  }
  return at->second->outlines() ? at->second.get() : nullptr;
}

hb_blob_t* ofMachine(const std::string& file) { return hb_blob_create_from_file(file.c_str()); }

const Font* ownFont(Name& name) {
  if (!std::exchange(name.loaded, true)) name.font = load(name.file, packaged, name.file);
  return name.font;
}

const Font& systemFont() {
  static const std::string file = "fonts/system.ttf";
  static const Font* font = load(file, packaged, file);
  return font ? *font : *shelf().files.at(file);
}

// Those that suit best come first.
FcFontSet* sortMachineFonts() {
  FcConfig* config = FcInitLoadConfigAndFonts();
  FcPattern* wish = FcPatternCreate();
  FcPatternAddString(wish, FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
  FcPatternAddInteger(wish, FC_WEIGHT, FC_WEIGHT_BOLD);
  FcConfigSubstitute(config, wish, FcMatchPattern);
  FcDefaultSubstitute(wish);
  FcResult result{};
  FcFontSet* fonts = FcFontSort(config, wish, FcFalse, nullptr, &result);
  FcPatternDestroy(wish);
  FcConfigDestroy(config);
  return fonts;
}

// Null if it can't write the letter in outlines.
const Font* loadFor(char32_t letter, const FcPattern* font) {
  FcCharSet* letters = nullptr;
  FcBool outline = FcFalse;
  FcChar8* file = nullptr;
  int index = 0;
  if (FcPatternGetCharSet(font, FC_CHARSET, 0, &letters) != FcResultMatch || !FcCharSetHasChar(letters, letter)) return nullptr;
  if (FcPatternGetBool(font, FC_OUTLINE, 0, &outline) != FcResultMatch || !outline) return nullptr;
  if (FcPatternGetString(font, FC_FILE, 0, &file) != FcResultMatch) return nullptr;
  FcPatternGetInteger(font, FC_INDEX, 0, &index);
  const std::string path(reinterpret_cast<const char*>(file));
  const Font* loaded = load(path + '#' + std::to_string(index), ofMachine, path, unsigned(index));
  return loaded && loaded->has(letter) ? loaded : nullptr;
}

const Font* searchMachine(char32_t letter) {
  const FcFontSet* fonts = shelf().machine.get();
  for (int i = 0; fonts && i < fonts->nfont; ++i)
    if (const Font* font = loadFor(letter, fonts->fonts[i])) return font;
  return nullptr;
}

const Font* borrow(char32_t letter) {
  if (!shelf().machine.valid()) return nullptr;
  auto [at, isNew] = shelf().borrowed.try_emplace(letter);
  if (isNew) at->second = searchMachine(letter);
  return at->second;
}

}  // namespace

const Font& Font::named(std::string_view name) {
  const auto at = shelf().names.find(name);
  const Font* own = at == shelf().names.end() ? nullptr : ownFont(at->second);
  return own ? *own : systemFont();
}

Font::Font(hb_blob_t* data, unsigned index) {
  static uint32_t count = 0;
  id_ = ++count;
  hb_face_t* face = hb_face_create(data, index);
  shaper_ = hb_font_create(face);
  hb_ot_font_set_funcs(shaper_);
  unit_ = 1.f / float(hb_face_get_upem(face));
  hb_face_destroy(face);
  hb_font_extents_t lines{};
  hb_font_get_h_extents(shaper_, &lines);
  ascent_ = (float(lines.ascender) + float(lines.line_gap) / 2) * unit_;
  lineHeight_ = float(lines.ascender - lines.descender + lines.line_gap) * unit_;

  unsigned length = 0;
  const char* bytes = hb_blob_get_data(data, &length);
  if (FT_New_Memory_Face(freeType(), reinterpret_cast<const FT_Byte*>(bytes), long(length), long(index), &outlines_)) outlines_ = nullptr;
  if (outlines_ && !FT_IS_SCALABLE(outlines_)) {
    FT_Done_Face(outlines_);
    outlines_ = nullptr;
  }
  if (const auto* about = outlines_ ? static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(outlines_, FT_SFNT_OS2)) : nullptr) {
    weight_ = float(about->usWeightClass);
  }
  hb_blob_destroy(data);  // lives on in the shaper
}

Font::~Font() {
  if (outlines_) FT_Done_Face(outlines_);
  hb_font_destroy(shaper_);
}

bool Font::has(char32_t letter) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(shaper_, letter, &glyph);
}

const Font& Font::holding(char32_t letter) const {
  if (has(letter)) return *this;
  if (const Font& system = systemFont(); system.has(letter)) return system;
  const Font* other = borrow(letter);
  return other ? *other : *this;
}

void fontFile(std::string name, std::string file) { shelf().names[std::move(name)] = {std::move(file)}; }
void useMachineFonts() { shelf().machine = std::async(std::launch::async, sortMachineFonts); }  // takes longer than a frame

}  // namespace engine
