#include <cmath>
#include <cstdint>
#include <functional>
#include <vector>

#include "Assetc.h"
#include "engine/Audio.h"
#include "engine/Testing.h"

namespace {

// Half a second of one channel, as numbers from -1 to 1.
void writeWav(const fs::path& file, const std::function<double(double seconds)>& wave) {
  constexpr std::uint32_t kRate = 48000, kBytes = kRate / 2 * 2;
  std::ofstream out(file, std::ios::binary);
  const auto number = [&](std::uint32_t value, int bytes) { out.write(reinterpret_cast<const char*>(&value), bytes); };
  out << "RIFF", number(36 + kBytes, 4);
  out << "WAVEfmt ", number(16, 4), number(1, 2), number(1, 2), number(kRate, 4), number(kRate * 2, 4), number(2, 2), number(16, 2);
  out << "data", number(kBytes, 4);
  for (std::uint32_t i = 0; i < kRate / 2; ++i) number(static_cast<std::uint16_t>(std::lround(wave(double(i) / kRate) * 32767)), 2);
}

double beep(double seconds) { return .3 * std::sin(seconds * 2 * 3.14159265 * 400); }

}  // namespace

TEST_F(Assetc, MakesTheSoundsOfAFamilyAndThenOnlyTheChangedOne) {
  const std::string recipe =
      "hit{1..2}.wav loud=-20\n"
      "  play \"Taiko Drum\" key=40,";
  const std::string song =
      "song.mp3 tempo=240 steps=4 bars=2 chords=\"G Am/D7\"\n"
      "  play Marimba key=g3 for=2\n"
      "    | 1! - 2+3 * |\n";
  write("audio/recipes.txt", recipe + "45\n" + song);
  ASSERT_EQ(tool("build").said, "assetc: 8 of 8 made\n");
  const auto first = files();
  write("audio/recipes.txt", recipe + "47\n" + song);
  ASSERT_EQ(tool("build").status, 0);
  for (const auto& [file, time] : files()) EXPECT_EQ(time != first.at(file), file == "audio/hit2.wav") << file;
}

TEST_F(Assetc, TellsWhereASoundIsWrong) {
  const std::map<std::string, std::string> faults{
      {"a.wav loud=-20\n  tone 200 atack=.1", "recipes.txt:2: nothing is called atack"},
      {"{a,b}.wav\n  tone 200,300,400", "recipes.txt:2: 200,300,400 is no value for each of 2"},
      {"  tone 200", "recipes.txt:1: this layer belongs to no sound"},
      {"a.wav\n  play Gong", "recipes.txt:2: the sound font has no Gong"},
      {"a.wav\n  tone 200\n  hum 200", "recipes.txt:3: nobody knows how to hum"},
      {"a.wav\n  sound a.wav", "recipes.txt:2: no sound above is called a.wav"},
      {"a.wav steps=4\n  play Marimba\n    | c4 . . . | c4 . . |", "recipes.txt:2: bar 2 has 3 steps in place of 4"},
      {"a.wav steps=1\n  play Marimba\n    | 1 |", "recipes.txt:2: bar 1 has no chord"}};
  for (const auto& [recipe, fault] : faults) {
    write("audio/recipes.txt", recipe);
    const auto answer = tool("build");
    EXPECT_NE(answer.status, 0);
    EXPECT_NE(answer.said.find(fault), std::string::npos) << answer.said;
  }
}

// The long ones are no MP3, whatever their names say.
TEST(PackagedSounds, CanAllBePlayed) {
  struct Silent : engine::App {
    bool onStart() override { return true; }
  } app;
  engine::TestApp t(app);
  for (const auto& entry : fs::recursive_directory_iterator("assets/audio"))
    if (entry.is_regular_file()) {
      const auto file = fs::relative(entry.path(), "assets").string();
      EXPECT_GE(engine::play(file, {.music = file.ends_with(".mp3")}), 0) << file;
    }
}

TEST_F(Assetc, HearsWhatIsWrongWithASound) {
  write("assets.tsv",
        "{good,silent,cut,late,click,long,torn}.wav\tsound\t~0.3 s\tTried\tother\t\n"
        "{loop,jump}.mp3\tmusic\t~0.5 s\tTried\tother\t\n");
  write("art/pictures/own.tsv", "");
  const auto folder = root_ / "source/plain/audio";
  fs::create_directories(folder);
  const auto ending = [](double t) { return beep(t) * (1 - 2 * t); };
  writeWav(folder / "good.wav", ending);
  writeWav(folder / "silent.wav", [](double) { return 0; });
  writeWav(folder / "cut.wav", [](double t) { return std::max(-1., std::min(1., 9 * beep(t) * (1 - 2 * t))); });
  writeWav(folder / "late.wav", [&](double t) { return t < .1 ? 0 : ending(t); });
  writeWav(folder / "click.wav", [](double t) { return beep(t + .0005); });
  writeWav(folder / "torn.wav", ending);
  fs::resize_file(folder / "torn.wav", 20);
  writeWav(folder / "loop.mp3", beep);
  writeWav(folder / "jump.mp3", [](double t) { return t - .25; });
  ASSERT_EQ(tool("build").status, 0);
  EXPECT_EQ(tool("check").said,
            "audio/click.wav: breaks off with a click\n"
            "audio/cut.wav: is too loud and gets cut\n"
            "audio/jump.mp3: clicks where it begins anew\n"
            "audio/late.wav: begins with silence\n"
            "audio/long.wav: is made by nothing in audio/recipes.txt or plain/\n"
            "audio/silent.wav: is silent\n"
            "audio/torn.wav: can't be read\n");
}
