#include <filesystem>

#include "Monkey.h"
#include "PlayedMatch.h"
#include "Restarts.h"
#include "account/AccountPlay.h"
#include "account/settings/PopupShaderTest.h"
#include "core/AudioManager.h"
#include "core/FrameRate.h"
#include "core/Page.h"
#include "core/Stored.h"
#include "engine/Files.h"
#include "engine/Sprite.h"
#include "ui/popups/Dialogs.h"

namespace {

Vec2 centred(float x, float y) { return engine::frame() / 2 + Vec2{x, y}; }
Vec2 middleOf(Node* node) { return node->parent()->toScreen(node->box().center()); }

void slide(engine::TestApp& t, Vec2 from, Vec2 to) {
  t.press(from);
  t.step();
  t.drag(to);
  t.step(40);
  t.release();
  t.step(2);
}

TEST(Settings, VolumeIsSetWhileMutedAndStored) {
  AccountPlay t(nullptr, {.pictures = false});
  t.openSetting("Sound");
  t.tap("mute");
  const Vec2 middle = t.find("volume")->toScreen({});
  slide(t, middle + Vec2{20_u, 0}, middle);
  EXPECT_TRUE(t.findText("%50"));
  t.back();
  EXPECT_TRUE(Stored<bool>("config/mute"));
  EXPECT_NEAR(Stored<double>("config/volume"), .5, .01);
}

// The menu of a match is within reach while the opponent waits for an answer.
TEST(Settings, VolumeOpensAboveAQuestion) {
  AccountPlay t(nullptr, {.pictures = false});
  confirm({.title = "Re-Match Request"}, {})->popup->rank(Popup::Rank::awaited);
  openVolume();
  t.tap("mute");
  EXPECT_TRUE(Stored<bool>("config/mute"));
}

TEST(Settings, TheFrameRateIsAppliedWhenTheFingerLeaves) {
  AccountPlay t(nullptr, {.pictures = false});
  t.openSetting("Performance Mode");
  t.press(centred(0, 15_u));
  t.step(2);
  EXPECT_TRUE(t.findText("255 FPS"));
  EXPECT_EQ(FrameRate::get(), 120);
  t.drag(Vec2{1_w, 0});
  t.step();
  t.cancelTouches();
  t.tap("faster");
  EXPECT_EQ(FrameRate::get(), 500);
  t.tap("slower");
  t.tap("Show FPS");
  EXPECT_EQ(Stored<int>("fpsLimit"), 499);
  EXPECT_TRUE(FrameRate::counterShown());
}

TEST(Settings, PerformanceModeRestartsWithTheOtherPictures) {
  FakeServer server;
  AccountPlay t(&server, {.pictures = false});
  for (const bool on : {true, false}) {
    t.openSetting("Performance Mode");
    EXPECT_EQ(bool(t.findText("✓")), !on);
    t.tap("performance");
    t.tap("Yes");
    ASSERT_TRUE(t.sees("Tap to play"));
    EXPECT_EQ(delegate()->isHD(), !on);
    EXPECT_EQ(Stored<bool>("performanceModeEnabled"), on);
    t.tap("Tap to play");
    ASSERT_TRUE(t.arrivesOn(pages::Modes));
  }
}

TEST(Settings, ChangeServerLeavesTheLobbyForTheTitle) {
  FakeServer server;
  AccountPlay t(&server, {.pictures = false});
  t.openSetting("Change Server");
  ASSERT_TRUE(t.arrivesOn(pages::Splash));
  EXPECT_TRUE(t.comes([&] { return server.lines() == 0; }));
  EXPECT_TRUE(UserSettings::getInstance()->loggedIn);
}

TEST(Settings, ClosingTheControlsDuringTheWiggleStoresNoOffsets) {
  AccountPlay t(nullptr, {.pictures = false});
  t.openSetting("Customize Buttons");
  EXPECT_FALSE(t.find("swap"));
  t.back();
  for (const std::string button : {"left", "right", "jump", "kick", "kick2"}) EXPECT_EQ(Stored<double>("buttonConfig_" + button, 1), 0);
}

struct Controls : testing::TestWithParam<float> {};

TEST_P(Controls, StandInTheMatchWhereTheyWereLaid) {
  AccountPlay t(nullptr, {.size = {GetParam(), 720}, .pictures = false});
  const Texts swapped{"jump", "kick", "kick2", "left", "right"};
  auto places = [&] {
    std::vector<Vec2> all;
    for (const auto& name : swapped) all.push_back(middleOf(t.find(name)));
    return all;
  };
  auto expectAt = [&](const std::vector<Vec2>& wanted) {
    for (size_t i = 0; i < wanted.size(); ++i) EXPECT_LT(distance(places()[i], wanted[i]), .1f) << swapped[i];
  };
  Stored<bool>("firstTimeButtonSettings") = false;
  t.openSetting("Customize Buttons");
  const auto standard = places();
  slide(t, middleOf(t.find("left")), centred(0, 0));
  t.tap("reset");
  expectAt(standard);

  t.tap("swap");
  slide(t, middleOf(t.find("kick")), {1_w, 0});  // pushes three others to the edge
  for (size_t i = 1; i < swapped.size(); ++i) EXPECT_GT(t.find(swapped[i])->box().x, t.find(swapped[i - 1])->box().right());
  Node* last = t.find("right");
  EXPECT_NEAR(last->parent()->toScreen({last->box().right(), 0}).x, 1_w - 5_u, 5_u);
  t.tap("smiley");
  const auto laid = places();

  PlayedMatch::launch({});  // the page goes with the editor open
  t.tap("Start");
  expectAt(laid);
  EXPECT_FALSE(Stored<bool>("isSmileyButtonOnLeft", true));

  t.open("Modes");
  t.openSetting("Customize Buttons");
  expectAt(laid);
  t.tap("swap");
  expectAt(standard);
}
INSTANTIATE_TEST_SUITE_P(, Controls, testing::Values(960, 1600));

TEST(Settings, TheFeastsButtonsAreItsOwnersChoiceInTheMatchToo) {
  FakeServer server;
  server.player().specialBundle = true;
  AccountPlay t(&server, {.pictures = false});
  Stored<bool>("firstTimeButtonSettings") = false;
  auto picture = [&] { return static_cast<Sprite*>(t.find("jump"))->picture(); };
  t.openSetting("Customize Buttons");
  const auto before = picture();
  const Rect place = t.find("jump")->box();
  t.tap("theme");
  const auto chosen = picture();
  EXPECT_NE(chosen, before);
  EXPECT_NEAR(t.find("jump")->box().w, place.w, 2);

  PlayedMatch::launch({});
  t.tap("Start");
  EXPECT_EQ(picture(), chosen);
}

TEST(Settings, TheShaderScreenRoundsAPicture) {
  AccountPlay t(nullptr, {.size = {640, 360}});
  auto* screen = openPopup<PopupShaderTest>();
  t.step(30);
  const Vec2 corner = centred(98, 98), middle = centred(0, 0);
  auto* sprite = screen->popup->content->add<Sprite>({.width = 200, .height = 200}, "page/splash/bgBlue.jpg");
  sprite->tint({0, 0, 0});
  const Color square = t.pixel(corner);
  PopupShaderTest::addShader(sprite);
  EXPECT_NE(t.pixel(corner), square);
  EXPECT_EQ(t.pixel(middle), square);
}

TEST(Screenshot, IsAnUprightPictureOfThePageAndNeverLeavesTheOverlay) {
  AccountPlay t;
  platform::answerAsDesktop();
  Node* mark = engine::page()->add<Box>({.at = {0, .5_h}, .z = 1}, Color{255, 0, 0}, engine::frame() / 2);
  shareScreenshot();
  mark->remove();
  t.step(120);

  const std::string path = engine::saveFolder() + "/brisko_ss.jpg";
  std::filesystem::create_directories(path + "/in the way");
  t.tap("Share on Facebook");
  EXPECT_TRUE(t.until([&] { return !t.find("loading"); }, 2));
  std::filesystem::remove_all(path);
  t.tap("Share on Twitter");
  EXPECT_TRUE(t.until([&] { return !t.find("loading"); }, 2));
  EXPECT_EQ(t.told("shareScreenshot", 2), Texts{path});

  const Place whole{.at = engine::frame() / 2, .width = 1_w, .height = 1_h};
  engine::overlay()->add<Sprite>(whole, "brisko_ss.jpg");
  auto marked = [&](float x, float y) { return t.pixel({x, y}).r > 240 && t.pixel({x, y}).g < 15; };
  EXPECT_TRUE(marked(.02_w, .98_h) && marked(.48_w, .52_h));
  EXPECT_FALSE(marked(.52_w, .98_h) || marked(.02_w, .48_h));
}

TEST(Settings, AreThereAtTheNextStart) {
  Restarts game;
  auto visit = [&](const std::function<void(AccountPlay&)>& play) {
    game.run([&] {
      AccountPlay t(nullptr, game.device());
      play(t);
      game.kill();
    });
  };
  visit([](AccountPlay& t) {
    t.openSetting("Sound");
    t.tap("mute");
    t.tap(t.find("volume")->toScreen({}));
    t.back();
    Stored<bool>("firstTimeButtonSettings") = false;
    t.openSetting("Customize Buttons");
    t.tap("swap");
    t.back();
    t.openSetting("Performance Mode");
    t.tap("slower");
    t.tap("performance");
    t.tap("Yes");
  });
  visit([](AccountPlay& t) {
    EXPECT_TRUE(UserSettings::getInstance()->isMuted());
    EXPECT_NEAR(AudioManager::getInstance()->getVolume(), .5, .01);
    EXPECT_EQ(FrameRate::get(), 119);
    EXPECT_FALSE(delegate()->isHD());
    t.openSetting("Customize Buttons");
    EXPECT_LT(middleOf(t.find("jump")).x, middleOf(t.find("left")).x);
  });
}

TEST(Screenshot, TheBackKeyClosesItOnAPageThatIgnoresTheKey) {
  struct Deaf : Page {
    void build() override {}
    void back() override {}
  };
  AccountPlay t(nullptr, {.pictures = false});
  engine::showPage(engine::make<Deaf>());
  t.step(60);
  bool closed = false;
  shareScreenshot({}, [&] { closed = true; });
  t.step(10);
  t.back();
  EXPECT_TRUE(closed);
}

TEST(Rating, OnlyAGoodVoteLeadsToTheStore) {
  AccountPlay t(nullptr, {.pictures = false});
  engine::writeFile("legal.json", R"({"store":"https://store.example/brisko"})");
  platform::activity().answer("openURL", [](const platform::Call&) { return 1; });
  t.told("reportGAIEvent");
  openRateGame();
  t.step(10);
  slide(t, middleOf(t.find("star5")), {middleOf(t.find("star3")).x, 0});
  EXPECT_FALSE(Stored<bool>("isGameRated"));
  t.tap("Submit");
  t.dismiss("Thanks for rating");
  EXPECT_TRUE(Stored<bool>("isGameRated"));

  openRateGame();
  t.tap("star4");
  t.tap("Submit");
  t.tap("Go to Play Store");
  EXPECT_EQ(t.told("reportGAIEvent", 2), (Texts{"2", "3"}));
  EXPECT_EQ(t.told("openURL"), Texts{"https://store.example/brisko"});
}

TEST(Settings, SurviveTheMonkey) {
  FakeServer server;
  Play t(&server, {.pictures = false});
  letMonkeyLoose(t, {.server = &server, .open = openSettings, .moves = 200});
}

}  // namespace
