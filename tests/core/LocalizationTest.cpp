#include <gtest/gtest.h>

#include <set>

#include "app/GameApp.h"
#include "core/GameManager.h"
#include "core/LocalizationManager.h"
#include "core/Words.h"
#include "engine/Testing.h"
#include "engine/text/Font.h"
#include "ui/Make.h"

namespace {

struct Language {
  const char *device, *pictures, *titleFont, *longTime, *shortTime, *yes;
};
void PrintTo(const Language& language, std::ostream* out) { *out << language.device; }

char32_t codeOf(const std::string& letter) {
  const auto lead = uint8_t(letter[0]);
  char32_t code = letter.size() == 1 ? lead : lead & (0xff >> (letter.size() + 1));
  for (size_t i = 1; i < letter.size(); ++i) code = code << 6 | (letter[i] & 0x3f);
  return code;
}

struct Languages : testing::TestWithParam<Language> {
  GameApp app;
  engine::TestApp t{app, {.language = GetParam().device}};
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(, Languages,
                         testing::Values(Language{"en", "-en", "grobold.ttf", "1 day 2 hr", "1d 2h", "Yes"},
                                         Language{"tr", "-tr", "grobold.ttf", "1 gün 2 sa", "1g 2s", "Evet"},
                                         Language{"de", "-de", "grobold.ttf", "1 tag 2 stu", "1t 2s", "Ja"},
                                         Language{"fr", "-fr", "grobold.ttf", "1 jou 2 he", "1j 2h", "Oui"},
                                         Language{"es", "-es", "riffic-bold.ttf", "1 dia 2 hor", "1d 2h", "Sí"},
                                         Language{"it", "-it", "riffic-bold.ttf", "1 gio 2 ora", "1g 2o", "Sì"},
                                         Language{"pt", "-pt", "riffic-bold.ttf", "1 dia 2 hor", "1d 2h", "Sim"},
                                         Language{"da", "-en", "grobold.ttf", "1 day 2 hr", "1d 2h", "Ja"},
                                         Language{"ru", "-ru", "peacesans.otf", "1 день 2 час", "1д 2ч", "Да"},
                                         Language{"ar", "-ar", "grobold.ttf", "1 يوم 2 ساعة", "26:03:04", "نعم"},
                                         Language{"ja", "-en", "grobold.ttf", "1 day 2 hr", "1d 2h", "Yes"}));

TEST_P(Languages, HaveWordsAndTheirLetters) {
  const auto& manager = *LocalizationManager::getInstance();
  const Language& language = GetParam();
  EXPECT_EQ(manager.getFilenameExtension(), language.pictures);
  EXPECT_EQ(manager.localizeFont("grobold.ttf"), language.titleFont);
  EXPECT_EQ(manager.localizeFont("forcetogrobold"), "forcetogrobold");
  EXPECT_EQ(secondsToString(1, 93784), language.longTime);
  EXPECT_EQ(secondsToString(0, 93784), language.shortTime);
  EXPECT_EQ(tr("Yes"), language.yes);
  EXPECT_EQ(GameManager::getInstance()->languageCode, toUpper(language.device));

  const auto isPlain = [](const char* font) { return &engine::Font::named(font) == &engine::Font::named(""); };
  EXPECT_EQ(isPlain(language.titleFont), language.device == std::string("ar"));
  EXPECT_FALSE(isPlain("forcetogrobold"));

  std::set<std::string> strange;
  for (const auto& [english, words] : manager.translations)
    for (const auto& letter : characters(words))
      if (letter[0] != '\n' && !engine::Font::named(look(20).font).has(codeOf(letter))) strange.insert(letter);
  EXPECT_TRUE(strange.empty()) << strange.size() << " letters come from another font, first " << *strange.begin();
}
