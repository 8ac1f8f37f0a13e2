#include "engine/Audio.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/Files.h"
#include "engine/Testing.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

// A tone of 440 Hz at half the full level, as a WAV file.
std::string tone(float seconds) {
  constexpr int rate = 48000;
  std::string sound(44, '\0');
  std::memcpy(sound.data(), "RIFF\0\0\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x80\xbb\0\0\0\x77\x01\0\x02\0\x10\0data", 40);
  for (int i = 0; i < int(seconds * rate); ++i) {
    auto sample = int16_t(16384 * std::sin(i * 440 * 6.2831853 / rate));
    sound.append(reinterpret_cast<char*>(&sample), 2);
  }
  uint32_t bytes = uint32_t(sound.size()) - 44, all = bytes + 36;
  std::memcpy(&sound[4], &all, 4);
  std::memcpy(&sound[40], &bytes, 4);
  return sound;
}

struct Audio : testing::Test {
  TestApp t;
  std::vector<std::string> ended;
  void SetUp() override { writeFile("kick.wav", tone(0.5f)), writeFile("music.mp3", tone(2)); }
  Sound telling(std::string name) {
    return {.ended = [this, name] { ended.push_back(name); }};
  }
};
using AudioThreads = Audio;
using Names = std::vector<std::string>;

}  // namespace

TEST_F(Audio, EndsAfterItsLengthInTestTime) {
  play("kick.wav", telling("kick"));
  auto music = telling("music");
  music.music = true;
  play("music.mp3", music);  // a name that says nothing about the content
  t.step(28);
  EXPECT_EQ(ended, Names{});
  t.step(4);
  EXPECT_EQ(ended, Names{"kick"});
  t.step(90);
  EXPECT_EQ(ended, (Names{"kick", "music"}));
  EXPECT_EQ(t.played(), (Names{"kick.wav", "music.mp3"}));

  int second = -1;
  play("kick.wav", {.ended = [&] { stopSound(second); }});
  second = play("kick.wav", telling("stopped by the first"));
  t.step(32);
  EXPECT_EQ(ended.size(), 2u);
}

TEST_F(Audio, IsSilentAboutWhatWasStoppedPausedOrReplaced) {
  int stopped = play("kick.wav", telling("stopped"));
  int paused = play("kick.wav", telling("paused"));
  auto music = telling("old music");
  music.music = true;
  play("music.mp3", music);
  play("music.mp3", {.loop = true, .music = true});
  play("kick.wav", {.loop = true, .ended = [&] { ended.push_back("loop"); }});
  stopSound(stopped);
  pauseSound(paused);
  t.step(300);
  EXPECT_EQ(ended, Names{});
  resumeAllSound();
  t.step(31);
  EXPECT_EQ(ended, Names{"paused"});
  for (int gone : {stopped, paused, -1, 9999}) stopSound(gone), pauseSound(gone), resumeSound(gone), soundVolume(gone, 1);
  writeFile("broken.mp3", "no sound at all");
  EXPECT_EQ(play("nothing.wav"), -1);
  EXPECT_EQ(play("broken.mp3", {.music = true}), -1);
  EXPECT_EQ(t.missing(), (Names{"nothing.wav", "broken.mp3"}));
}

TEST_F(Audio, EndsTheOldestEffectWhenThereAreTooMany) {
  play("music.mp3", {.loop = true, .music = true, .ended = [&] { ended.push_back("music"); }});
  for (int i = 0; i < 66; ++i) play("kick.wav", telling(std::to_string(i)));
  t.step(2);
  EXPECT_EQ(ended, (Names{"0", "1"}));
  t.step(31);
  EXPECT_EQ(ended.size(), 66u);
}

TEST_F(AudioThreads, LoadAheadAndSayWhetherTheyCould) {
  writeFile("broken.wav", "RIFFnoise");
  std::map<std::string, int> told;
  for (std::string name : {"kick.wav", "broken.wav", "nothing.wav"}) preloadSound(name, [&, name](bool good) { told[name] = good; });
  EXPECT_TRUE(told.empty());
  t.step(2);
  EXPECT_EQ(told, (std::map<std::string, int>{{"kick.wav", 1}, {"broken.wav", 0}, {"nothing.wav", 0}}));
  EXPECT_EQ(t.missing().size(), 2u);
}

// A sound device that records what is played.
class AudioDevice : public testing::Test {
 protected:
  AudioDevice() {
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  }
  ~AudioDevice() override { fs::remove_all(heard.parent_path()); }
  int loudest() const {
    std::ifstream file(heard, std::ios::binary);
    int16_t sample, most = 0;
    while (file.read(reinterpret_cast<char*>(&sample), 2)) most = std::max(most, sample);
    return most;
  }
  void plugIn() const { fs::create_directory(heard.parent_path()); }
  const fs::path heard = fs::temp_directory_path() / ("heard-" + std::to_string(getpid())) / "samples";
};

TEST_F(AudioDevice, GetsWhatIsPlayed) {
  plugIn();
  TestApp t;
  writeFile("kick.wav", tone(0.5f));
  play("kick.wav", {.volume = 0.5f});
  EXPECT_TRUE(t.waitFor([&] { return loudest() > 0; }));
  EXPECT_NEAR(loudest(), 8192, 100);  // half of half the full level
}

TEST_F(AudioDevice, IsLookedForAgainWhenTheGameComesBack) {
  TestApp t;
  writeFile("kick.wav", tone(0.5f));
  const int music = play("kick.wav", {.volume = 0.5f, .loop = true, .music = true});
  const int paused = play("kick.wav", {.loop = true});
  pauseSound(paused);
  for (bool there : {false, true}) {
    if (there) plugIn();
    t.background();
    t.foreground();
  }
  EXPECT_TRUE(t.waitFor([&] { return loudest() > 0; }));
  EXPECT_NEAR(loudest(), 8192, 100);
  stopSound(music);  // the two could cancel each other out
  resumeSound(paused);
  EXPECT_TRUE(t.waitFor([&] { return loudest() > 9000; }));
}
