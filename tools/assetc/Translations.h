#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "Text.h"

struct Language {
  const char *code, *file;
};
inline constexpr std::array<Language, 9> kLanguages{{{"tr", "localizationTurkish"},
                                                     {"fr", "localizationFrench"},
                                                     {"es", "localizationSpanish"},
                                                     {"de", "localizationGerman"},
                                                     {"it", "localizationItalian"},
                                                     {"da", "localizationDanish"},
                                                     {"pt", "localizationPortuguese"},
                                                     {"ru", "localizationRussian"},
                                                     {"ar", "localizationArabic"}}};

// texts/*.txt: an English text as the code has it, and below it, indented, "tr " and the Turkish one, and so on. \n is a line break.
struct Translation {
  std::string english{}, place{};
  std::map<std::string, std::string, std::less<>> others{};  // by the language's code
};
std::vector<Translation> readTranslations(const fs::path& folder);
