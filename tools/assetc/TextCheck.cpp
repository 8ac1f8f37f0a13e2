#include <ft2build.h>
#include FT_FREETYPE_H

#include <map>
#include <regex>
#include <stdexcept>

#include "Review.h"
#include "Translations.h"

namespace {

// The texts that the code asks for, as in tr("a" "b"), and a source that does.
void addTextsIn(const fs::path& sources, std::map<std::string, std::string>& texts) {
  static const std::regex asked(R"re(\btr\(\s*((?:"(?:[^"\\]|\\.)*"\s*)+))re"), piece(R"re("((?:[^"\\]|\\.)*)")re"), lineBreak(R"(\\n)");
  if (!fs::exists(sources)) return;
  for (const auto& entry : fs::recursive_directory_iterator(sources)) {
    if (const auto kind = entry.path().extension(); kind != ".cpp" && kind != ".h") continue;
    const auto content = readFile(entry.path()).value_or("");
    for (std::sregex_iterator at(content.begin(), content.end(), asked), end; at != end; ++at) {
      const auto all = (*at)[1].str();
      std::string text;
      for (std::sregex_iterator part(all.begin(), all.end(), piece); part != end; ++part) text += (*part)[1].str();
      texts.emplace(std::regex_replace(text, lineBreak, "\n"), entry.path().string());
    }
  }
}

std::vector<std::string> placeholders(const std::string& text) {
  static const std::regex one(R"(%[0-9.]*[a-zA-Z])");
  return {std::sregex_token_iterator(text.begin(), text.end(), one), {}};
}

std::vector<unsigned long> letters(const std::string& text) {
  std::vector<unsigned long> all;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    if (byte < 0x80)
      all.push_back(byte);
    else if (byte >= 0xC0)
      all.push_back(byte & (byte < 0xE0 ? 0x1F : byte < 0xF0 ? 0x0F : 0x07));
    else if (!all.empty())
      all.back() = all.back() << 6 | (byte & 0x3F);
  }
  return all;
}

class Font {
 public:
  explicit Font(const fs::path& file) {
    FT_Init_FreeType(&library_);
    if (FT_New_Face(library_, file.c_str(), 0, &face_)) throw std::runtime_error("can't read " + file.string());
  }
  ~Font() { FT_Done_FreeType(library_); }
  Font(const Font&) = delete;
  Font& operator=(const Font&) = delete;
  bool has(unsigned long letter) const { return letter < ' ' || FT_Get_Char_Index(face_, letter); }

 private:
  FT_Library library_ = nullptr;
  FT_Face face_ = nullptr;
};

void checkLetters(const Translation& text, const Font& font, const Report& report) {
  for (const auto& [language, words] : text.others) {
    if (placeholders(words) != placeholders(text.english)) report(text.place, "has other placeholders in " + language);
    for (const auto letter : letters(words))
      if (!font.has(letter)) report(text.place, "has a letter in " + language + " that the font lacks: " + std::to_string(letter));
  }
}

}  // namespace

void checkTexts(const fs::path& source, const Report& report) {
  std::map<std::string, std::string> asked;
  for (const char* folder : {"src", "tests/standin"}) addTextsIn(source.parent_path() / folder, asked);
  const auto all = readTranslations(source / "texts");
  if (all.empty() && asked.empty()) return;
  const Font font(source / "plain/grobold.ttf");
  for (const auto& text : all) {
    checkLetters(text, font, report);
    std::string lacking;
    for (const auto& language : kLanguages)
      if (!text.others.contains(language.code)) lacking += std::string(" ") + language.code;
    if (!lacking.empty()) report(text.place, "is not translated to" + lacking);
    asked.erase(text.english);
  }
  for (const auto& [text, place] : asked) report(place, "shows a text that no file of texts/ has: " + text);
}
