#include "core/GameManager.h"

#include <gtest/gtest.h>

#include "Play.h"
#include "core/Json.h"
#include "core/UserSettings.h"

TEST(ServerTime, RunsOnFromWhatWasTold) {
  Play game(nullptr, {.pictures = false});
  GameManager& manager = *GameManager::getInstance();
  manager.serverTime(1.7e12);
  game.sleep(3600);
  EXPECT_NEAR(manager.getSecondsPastSinceTimestamp(1.7e12 - 60'000), 3660, .01);
}

TEST(GuardedCounters, CountWithoutShowingIt) {
  GameManager::setEncryptedData("p1Score", 0);
  for (int i = 0; i < 3000; ++i) GameManager::increaseEncryptedData("p1Score");
  EXPECT_EQ(GameManager::getEncryptedData("p1Score"), 3000);
  GameManager::setEncryptedData("p2Score", -2'000'000'000);
  EXPECT_EQ(GameManager::getEncryptedData("p2Score"), -2'000'000'000);
  EXPECT_EQ(GameManager::getEncryptedData("unset"), 0);
}

TEST(Countries, HaveAFlagWhateverComes) {
  Play game(nullptr, {.pictures = false});
  auto flag = [](const char* code) { return GameManager::getCountryTexture(code); };
  const auto unknown = engine::texture("flags/unknown.png");
  ASSERT_TRUE(unknown);
  EXPECT_EQ(flag("TR"), engine::texture("flags/tr.png"));
  for (const char* code : {"", "??", "../../texture/flags/tr"}) EXPECT_EQ(flag(code), unknown) << code;
  UserSettings::getInstance()->setSelectedCountry("DE");
  EXPECT_EQ(flag("??"), flag("de"));
  EXPECT_EQ(GameManager::getColorListFromCountry("tr"), GameManager::getColorListFromCountry("FR"));
  EXPECT_EQ(GameManager::getColorListFromCountry("TR")[0], (Color{255, 0, 0}));
}

TEST(Outfit, ReadsAnyPlayer) {
  EXPECT_EQ(GameManager::createStyleFromJSON(Json::parse("{}")), (FPlayerStyle{.kombin = -1}));
  EXPECT_EQ(GameManager::createStyleFromJSON(Json::parse(R"({"kombinid":12,"gozlukid":105})")),
            (FPlayerStyle{.gozluk = 105, .kombin = 12}));
}
