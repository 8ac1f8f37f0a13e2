#include "LocalizationManager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/Files.h"
#include "platform/Activity.h"

namespace {

struct Language {
  const char *code, *file;
  bool LocalizationManager::*flag;
};
constexpr Language languages[] = {
    {"tr", "localizationTurkish", &LocalizationManager::turkish}, {"fr", "localizationFrench", &LocalizationManager::french},
    {"es", "localizationSpanish", &LocalizationManager::spanish}, {"de", "localizationGerman", &LocalizationManager::german},
    {"it", "localizationItalian", &LocalizationManager::italian}, {"pt", "localizationPortuguese", &LocalizationManager::portuguese},
    {"ru", "localizationRussian", &LocalizationManager::russian}, {"ar", "localizationArabic", &LocalizationManager::arabic},
    {"da", "localizationDanish", &LocalizationManager::danish},
};

// "#key#", anything, "#text#", and so on; neither side can hold a "#".
Translations readTranslations(const std::string& text) {
  Translations pairs;
  std::vector<std::string> marked;  // keys and texts by turns
  for (size_t open = text.find('#'); open != std::string::npos;) {
    const size_t close = text.find('#', open + 1);
    if (close == std::string::npos) break;
    marked.push_back(text.substr(open + 1, close - open - 1));
    open = text.find('#', close + 1);
  }
  for (size_t i = 0; i + 1 < marked.size(); i += 2) pairs[std::move(marked[i])] = std::move(marked[i + 1]);
  return pairs;
}

const Language* languageOf(std::string_view code) {
  const auto* found = std::ranges::find(languages, code, &Language::code);
  return found == std::end(languages) ? nullptr : found;
}

}  // namespace

Translations translationsTo(std::string_view code) {
  const Language* language = languageOf(code);
  return language ? readTranslations(engine::readFile(language->file)) : Translations();
}

LocalizationManager* LocalizationManager::getInstance() {
  static auto* instance = new LocalizationManager;
  return instance;
}

void LocalizationManager::init() {
  const Language* language = languageOf(platform::deviceLanguage());
  this->*(language ? language->flag : &LocalizationManager::english) = true;
  if (!language) return;
  code = language->code;
  translations = translationsTo(code);
}

std::string LocalizationManager::localizeString(std::string_view text) const {
  auto found = english ? translations.end() : translations.find(text);
  if (found == translations.end()) return std::string(text);
  // Marks the text as right to left, because a player's name or a number at its beginning would turn the whole sentence round.
  constexpr const char* rightToLeft = "\u200f";
  return arabic && found->second.starts_with('%') ? rightToLeft + found->second : found->second;
}

std::string LocalizationManager::localizeFont(std::string font) const {
  if (russian) {
    if (font == "grobold.ttf") return "peacesans.otf";
    if (font == "coolvetica.ttf" || font == "zentropa.ttf") return "droidsansbold.ttf";
    if (font == "sourcesans.ttf") return "droidsans.ttf";
  }
  if ((italian || portuguese || spanish) && font == "grobold.ttf") return "riffic-bold.ttf";
  return font;
}

std::string LocalizationManager::getFilenameExtension() const { return english || danish ? "-en" : "-" + code; }
