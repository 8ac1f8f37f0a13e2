#include <ft2build.h>
#include FT_FREETYPE_H

#include <iostream>
#include <memory>
#include <regex>
#include <set>
#include <stdexcept>

#include "Review.h"
#include "Translations.h"

namespace {

// The texts that the code asks for: tr("a" "b").
void addTextsIn(const fs::path& sources, std::set<std::string>& texts) {
  static const std::regex asked(R"re(\btr\(\s*((?:"(?:[^"\\]|\\.)*"\s*)+))re"), piece(R"re("((?:[^"\\]|\\.)*)")re");
  for (const auto& entry : fs::recursive_directory_iterator(sources)) {
    if (!entry.is_regular_file()) continue;
    const auto content = readFile(entry.path()).value_or("");
    for (std::sregex_iterator at(content.begin(), content.end(), asked), end; at != end; ++at) {
      const auto all = (*at)[1].str();
      std::string text;
      for (std::sregex_iterator part(all.begin(), all.end(), piece); part != end; ++part) text += (*part)[1].str();
      texts.insert(text);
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

}  // namespace

void checkTexts(const fs::path& source, const Report& report) {
  const auto all = readTranslations(source / "texts");
  if (all.empty()) return;
  const Font font(source / "plain/grobold.ttf");
  for (const auto& text : all)
    for (const auto& [language, words] : text.others) {
      if (placeholders(words) != placeholders(text.english)) report(text.place, "has other placeholders in " + language);
      for (const auto letter : letters(words))
        if (!font.has(letter)) report(text.place, "has a letter in " + language + " that the font lacks: " + std::to_string(letter));
    }
}

void printMissingTexts(const fs::path& source) {
  std::set<std::string> asked;
  for (const char* folder : {"src", "tests/standin"}) addTextsIn(source.parent_path() / folder, asked);
  for (const auto& text : readTranslations(source / "texts")) {
    std::string lacking;
    for (const auto& language : kLanguages)
      if (!text.others.contains(language.code)) lacking += std::string(" ") + language.code;
    if (!lacking.empty()) std::cout << text.english << "\n " << lacking << "\n";
    std::string quoted = text.english;
    for (size_t at = 0; (at = quoted.find('\n', at)) != quoted.npos;) quoted.replace(at, 1, "\\n");
    asked.erase(quoted);
  }
  for (const auto& text : asked) std::cout << text << "\n  all\n";
}
