#include <algorithm>

#include "Assetc.h"

namespace {

std::string content(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

std::string replaced(std::string text, const std::string& from, const std::string& to) {
  const auto at = text.find(from);
  EXPECT_NE(at, std::string::npos) << from;
  return at == std::string::npos ? text : text.replace(at, from.size(), to);
}

}  // namespace

// Says what is missing for a new file, picture or item.
TEST(PackagedFiles, PassTheirCheck) {
  const auto answer = run("./assetc check ../../assets assets");
  EXPECT_EQ(answer.status, 0) << answer.said;
}

TEST_F(Assetc, PacksTranslations) {
  write("texts/a.txt", "Yes\n  tr Evet\n  de Ja\nTwo\\nlines\n  de Zwei\\nZeilen\n  fr C'est parti !\n");
  ASSERT_EQ(tool("build").status, 0);
  EXPECT_EQ(content(target() / "localizationGerman"), "#Yes#\n#Ja#\n#Two\nlines#\n#Zwei\nZeilen#\n");
  EXPECT_EQ(content(target() / "localizationTurkish"), "#Yes#\n#Evet#\n");
  EXPECT_EQ(content(target() / "localizationFrench"), "#Two\nlines#\n#C’est parti\u00A0!#\n");
}

TEST_F(Assetc, FindsTranslationsThatAreMissingOrWouldNotShow) {
  fs::copy("assets/grobold.ttf", root_ / "source/plain/grobold.ttf");
  write("assets.tsv", "");
  write("art/pictures/own.tsv", "");
  write("texts/a.txt", "%s has %i\n  tr %s %i\n  fr %i %s\n  de %s hat\n  ar %s %i\nOne\n  es 一\n  da \xC3\x89n\n");
  fs::create_directories(root_ / "src");
  std::ofstream(root_ / "src/a.cpp") << "tr(\"One\"), tr(\"Not \"\n  \"here\")";
  ASSERT_EQ(tool("build").status, 0);
  const auto answer = tool("check").said;
  for (const auto* fault :
       {"a.txt:1: has other placeholders in fr", "a.txt:1: has other placeholders in de", "a.txt:1: is not translated to es it da pt ru",
        "a.txt:6: has a letter in es", "a.txt:6: is not translated to tr fr de it pt ru ar",
        "a.cpp: shows a text that no file of texts/ has: Not here"})
    EXPECT_NE(answer.find(fault), std::string::npos) << fault << " in:\n" << answer;
  EXPECT_EQ(std::ranges::count(answer, '\n'), 6) << answer;

  write("texts/a.txt", "One\n  de Eins #1\n");
  EXPECT_NE(tool("build").said.find("a.txt:2: a # can't be translated"), std::string::npos);
}

TEST_F(Assetc, HoldsTheCatalogueToTheFiguresPictures) {
  std::string list = "offline.json\tdata\t-\tCatalogue\tother\t\n", drawings;
  for (const std::string files : {"head/{0..9}", "yaka/{0..9,201}", "krampon/{0..9,201}", "mask/{3,100}"}) {
    list += "player/" + files + ".png\tpicture\t8x8\tParts\tfigure\t\n";
    drawings += "player/" + files + ".png box fill=#f00\n";
  }
  write("assets.tsv", list);
  write("art/pictures/own.tsv", drawings);
  std::string marks, prices;
  for (int id = 0; id < 10; ++id) {
    marks += (id ? ",\"" : "\"") + std::to_string(id) + "\":\"Y\"";
    prices += (id ? ",\"" : "\"") + std::to_string(id) + "\":\"50\"";
  }
  const auto both = R"(,"201":"N")";
  const auto good =
      R"({"config":{"skillLevels":{"kick":5}},"products":[1,2,3,4,5,6,7,8,9,10,11,12],"powerups":["freeze"],"store":{"available":{"head":{)" +
      marks + R"(},"forma":{)" + marks + both + R"(},"krampon":{)" + marks + both +
      R"(},"gozluk":{"104":"Y"},"kombin":{"201":"Y"}},"head":{)" + prices + R"(},"forma":{)" + prices + R"(},"krampon":{)" + prices +
      R"(},"gozluk":{"104":"900"},"kombin":{"201":"9000"}}})";
  const std::map<std::string, std::string> cases{
      {good, ""},
      {replaced(good, "\"104\":\"Y\"", "\"105\":\"Y\""),
       "offline.json: gozluk 105 has no picture player/mask/4.png\n"
       "offline.json: gozluk 105 has no price in quotes\n"
       "offline.json: player/mask/3.png belongs to no item\n"},
      {replaced(good, "\"900\"", "900"), "offline.json: gozluk 104 has no price in quotes\n"},
      {replaced(good, "[1,", "["), "offline.json: does not have twelve products\n"},
      {replaced(good, ",\"9\":\"Y\"", ""), "offline.json: has too few of head\noffline.json: player/head/9.png belongs to no item\n"},
      {replaced(good, "[\"freeze\"]", "{}"), "offline.json: has no list of powerups\n"},
      {good.substr(0, 40), "offline.json: breaks off at 40\n"}};
  for (const auto& [text, faults] : cases) {
    write("plain/offline.json", text);
    ASSERT_EQ(tool("build").status, 0);
    EXPECT_EQ(tool("check").said, faults);
  }
}
