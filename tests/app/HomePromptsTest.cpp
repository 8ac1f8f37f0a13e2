#include "app/HomePrompts.h"

#include <gtest/gtest.h>

#include <set>

#include "Play.h"
#include "core/GameManager.h"
#include "core/Json.h"
#include "core/Stored.h"
#include "engine/Clock.h"
#include "engine/Keys.h"
#include "platform/Activity.h"
#include "store/boosters/Api.h"
#include "store/catalogue/Api.h"
#include "store/money/Api.h"

namespace {

struct HomePromptsThreads : testing::Test {
  FakeServer server;
  Play game{&server};
  GameManager* manager = GameManager::getInstance();
};

}  // namespace

TEST_F(HomePromptsThreads, ClaimTheRewardForALinkOnce) {
  Stored<double> earned("linkForGoldEarnTime");
  earned = engine::wholeEpochSeconds() + 30;
  manager->checkLinkForGold();
  game.step(60 * 30);
  EXPECT_EQ(server.times(5615), 0);
  server.answerBytes(5615, [](const Json& body) { return body.text("action_v2") == "linkForGold" ? "\1\2" : ""; });
  const int profiles = server.times(5601);
  EXPECT_TRUE(game.comes([&] { return earned == 0; }));
  EXPECT_TRUE(game.comes([&] { return server.times(5601) > profiles; }));
  EXPECT_EQ(server.times(5615), 1);

  earned = engine::wholeEpochSeconds() + 1e7;  // stored while the clock was ahead
  manager->checkLinkForGold();
  EXPECT_TRUE(game.comes([&] { return earned == 0; }));
}

TEST_F(HomePromptsThreads, AskForAnUpdateThatCannotBeRefused) {
  ASSERT_TRUE(game.comes([&] { return server.times(5000) == 1; }));  // the home page's own question
  server.answer(5000, [](const Json& body) {
    return body.number("versionCode") == 321300 ? R"({"status":"ok","result":{"url":"https://shop.example/game"}})" : "";
  });
  GameManager::lastVersionCheckMinutes = 0;
  GameManager::checkNewVersion();
  GameManager::checkNewVersion();
  ASSERT_TRUE(game.comes([&] { return game.findText("A New Version Is Available"); }));
  EXPECT_EQ(server.times(5000), 2);
  game.step(10);
  game.key(engine::keycode::back, true);
  game.step(5);
  game.tap(game.findText("Update"));
  EXPECT_TRUE(game.findText("A New Version Is Available"));
  EXPECT_EQ(platform::activity().calls.back().args, (std::vector<platform::Value>{"https://shop.example/game"}));
  GameManager::checkNewVersion();
  EXPECT_TRUE(game.comes([&] { return server.times(5000) == 3; }, 5)) << "at the next visit";
}

TEST(HomePrompts, TakeTurns) {
  // Offer, bundle, wheel, special bundle, campaign, advertisement.
  struct {
    std::string ready;
    bool shownBefore;
    std::string shown;
    bool shownAfter;
  } cases[] = {{"obsca", true, "ob", true}, {"bwsca", false, "bw", true}, {"wsca", true, "w", false}, {"wsca", false, "w", false},
               {"sca", true, "s", true},    {"ca", false, "c", true},     {"ca", true, "a", false},   {"", true, "", false}};
  for (const auto& c : cases) {
    std::string shown;
    auto prompt = [&](char letter) {
      return [&, letter] {
        const bool ready = c.ready.find(letter) != std::string::npos;
        if (ready) shown += letter;
        return ready;
      };
    };
    bool popupShown = c.shownBefore;
    const HomePrompts prompts{prompt('o'), prompt('b'), prompt('w'), prompt('s'), prompt('c'), prompt('a')};
    EXPECT_EQ(prompts.show(popupShown), !c.shown.empty()) << c.ready;
    EXPECT_EQ(shown, c.shown) << c.ready;
    EXPECT_EQ(popupShown, c.shownAfter) << c.ready;
  }
}

TEST_F(HomePromptsThreads, ShowAnAdvertisementAfterFourOrFiveWindows) {
  auto windowsUntilOne = [&] {
    int windows = 0;
    do manager->checkShowAdvertisement();
    while (++windows < 9 && manager->adCounter > 0);
    return windows;
  };
  manager->adCounter = 0;
  EXPECT_EQ(windowsUntilOne(), 5);
  std::set<int> gaps;
  for (int i = 0; i < 20; ++i) gaps.insert(windowsUntilOne());
  EXPECT_EQ(gaps, (std::set{4, 5}));
}

TEST_F(HomePromptsThreads, RefreshWhatARewardTouches) {
  const std::map<std::string, GameManager::RewardKind> kinds{
      {"gold", GameManager::GoldReward},         {"diamond", GameManager::DiamondReward}, {"spin", GameManager::SpinReward},
      {"freeze", GameManager::SuperPowerReward}, {"x2_gold", GameManager::BoosterReward}, {"stadiumDrum", GameManager::StadiumReward},
      {"yaka", GameManager::CosmeticReward}};
  game.comes([] { return false; }, 1);  // the home page's own questions
  const int profiles = server.times(5601);
  for (const auto& [reward, kind] : kinds) EXPECT_EQ(GameManager::fetchDataForReward(reward, 2), kind) << reward;
  EXPECT_TRUE(game.comes([&] { return server.times(5601) == profiles + 2; }));
  EXPECT_TRUE(QXAssetManager::getInstance()->newItemsAvailable());
  EXPECT_TRUE(game.find("newItems")) << "on the store's sign";
}

TEST(HomePrompts, AskForAVoteOnceAWeek) {
  Play game(nullptr, {.pictures = false});
  Stored<int> wins("winCountForShowRate", 0, Key::Scrambled);
  wins = 2;
  EXPECT_FALSE(GameManager::checkShowRateGamePopup());
  wins = 3;
  EXPECT_TRUE(GameManager::checkShowRateGamePopup());
  game.sleep(168 * 3600);
  EXPECT_FALSE(GameManager::checkShowRateGamePopup());
  game.sleep(3600);
  EXPECT_TRUE(GameManager::checkShowRateGamePopup());
  game.date(engine::epochSeconds() - 1e7);
  EXPECT_TRUE(GameManager::checkShowRateGamePopup());
  Stored<bool>("isGameRated") = true;
  game.sleep(1e6);
  EXPECT_FALSE(GameManager::checkShowRateGamePopup());
}
