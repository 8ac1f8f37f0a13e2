#include "core/AudioManager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "Mixer.h"
#include "Play.h"
#include "core/Stored.h"
#include "core/UserSettings.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Keys.h"

namespace {

struct Audio : testing::Test {
  Audio() { audio->playMenuBackgroundMusic(); }
  Play game{nullptr, {.pictures = false}};
  AudioManager* audio = AudioManager::getInstance();
};

}  // namespace

TEST_F(Audio, FollowsVolumeAndSwitches) {
  EXPECT_EQ(loudness(), 50);
  audio->setVolume(.5f);
  EXPECT_EQ(loudness(), 25);
  audio->setMuteMusic(true);
  EXPECT_EQ(loudness(), 0);
  EXPECT_GE(audio->playEffectInGame("start.wav", Loop::no, 1), 0);
  audio->setVolume(1.5f);
  audio->setBackgroundMusicVolume(.8f);
  EXPECT_EQ(loudness(), 0);
  audio->setMute(true);
  EXPECT_EQ(audio->playEffectInGame("start.wav", Loop::no, 1), -1);
  audio->setMuteMusic(false);  // switches all of it on
  EXPECT_FALSE(audio->isMuted());
  EXPECT_EQ(loudness(), 80);
  audio->fadeMusic(1, .2f);
  game.step(30);
  EXPECT_NEAR(loudness(), 50, 2);
  game.step(32);
  EXPECT_EQ(loudness(), 20);
  EXPECT_FLOAT_EQ(audio->getBackgroundMusicVolume(), .2f);
}

TEST_F(Audio, ComesBackFromTheBackgroundAtTheFirstTouchOrKey) {
  const auto touch = [this] { game.tap({5, 5}); };
  const auto press = [this] {
    game.key(engine::keycode::left, true);
    game.step();
  };
  for (const Fn& act : {Fn(touch), Fn(press)})
    for (bool muted : {false, true}) {
      audio->setMuteMusic(muted);
      game.background();
      EXPECT_EQ(loudness(), 0);
      game.foreground();
      game.step(10);
      EXPECT_EQ(loudness(), 0);
      act();
      EXPECT_EQ(loudness(), muted ? 0 : 50);
    }
}

TEST_F(Audio, IsSilentDuringAnAdvertisement) {
  {
    MusicHush one;
    {
      MusicHush two;
      EXPECT_EQ(loudness(), 0);
    }
    audio->setBackgroundMusicVolume(.4f);
    EXPECT_EQ(loudness(), 0);
  }
  EXPECT_EQ(loudness(), 40);
  auto hush = std::make_shared<MusicHush>();
  engine::after(engine::page()->alive, 60, [hush] {});
  hush.reset();
  EXPECT_EQ(loudness(), 0);
  game.open("Menu");  // drops the timer, which was the last to hold the hush
  game.step(2);
  EXPECT_EQ(loudness(), 40);
}

TEST_F(Audio, StartsTheTrackAnewAndRemembersTheSwitches) {
  EXPECT_EQ(std::ranges::count(game.played(), "music.mp3"), 1);
  game.until([&] { return std::ranges::count(game.played(), "music.mp3") == 2; }, 300);
  EXPECT_EQ(std::ranges::count(game.played(), "music.mp3"), 2);
  audio->stopBackgroundMusic();
  game.open("Store");
  audio->playMenuBackgroundMusic();  // does nothing on this page
  EXPECT_EQ(loudness(), 0);
  game.step(60);
  for (int i = 0; i < 3; ++i) audio->playPopupOpenSound();
  EXPECT_EQ(std::ranges::count(game.played(), "audio/popupOpen.wav"), 1);
  audio->setMute(true);
  EXPECT_TRUE(Stored<bool>("config/mute") && Stored<bool>("config/muteMusic"));
}

// The next start of the program finds the switches as they were left.
TEST(AudioRestart, KeepsMutedMusicMuted) {
  struct Silent : engine::App {
    bool onStart() override {
      engine::searchPaths({"audio"});
      Stored<bool>("config/muteMusic") = true;
      Stored<double>("config/volume") = .3;
      return true;
    }
  } app;
  engine::TestApp t(app, {.pictures = false});
  UserSettings::getInstance();
  EXPECT_TRUE(AudioManager::getInstance()->isMutedMusic());
  EXPECT_FLOAT_EQ(AudioManager::getInstance()->getVolume(), .3f);
  AudioManager::getInstance()->playBackgroundMusic("music.mp3", 1);
  EXPECT_EQ(loudness(), 0);
}
