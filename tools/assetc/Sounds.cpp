#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include "Job.h"
#include "Notes.h"
#include "SoundFile.h"
#include "SoundRecipes.h"
#include "Voices.h"

namespace {

using Recipes = std::map<std::string, SoundRecipe>;

// Plays one side of a sound, the same at every run: its random numbers depend only on the file, the layer and the side.
class Band {
 public:
  Band(const Recipes& recipes, int side) : recipes_(recipes), side_(side) {}

  Samples perform(const SoundRecipe& recipe) {
    Samples all;
    chance_ = static_cast<std::uint32_t>(digest(recipe.file)) + static_cast<std::uint32_t>(side_);
    for (const auto& part : recipe.layers) try {
        chance_ += 2;
        lay(all, part);
      } catch (const std::exception& e) { throw std::runtime_error("recipes.txt:" + std::to_string(part.line) + ": " + e.what()); }
    return finished(std::move(all), {.values = recipe.values});
  }

 private:
  Samples finished(Samples all, const SoundLayer& whole) {
    if (!toWalls_.empty()) add(all, inRoom(std::exchange(toWalls_, {}), whole.number("hall", 1), side_), 0);
    const double length = whole.values.contains("bars") ? whole.number("bars", 0) * metre(whole).bar() : whole.number("seconds", 0);
    if (whole.values.contains("loop"))
      all = looped(all, length);
    else if (length)
      all.resize(samplesIn(length));
    else
      all = trimmed(all);
    makeLoud(all, whole.number("loud", -18));
    if (!whole.values.contains("loop")) fadeOut(all, whole.number("fade", .02));
    return all;
  }

  static Metre metre(const SoundLayer& part) {
    return {.tempo = part.number("tempo", 110), .steps = static_cast<int>(part.number("steps", 16)), .swing = part.number("swing", 0)};
  }

  static std::vector<Note> notes(const SoundLayer& part) {
    if (!part.score.empty())
      return readScore({.bars = part.score,
                        .chords = part.text("chords"),
                        .first = static_cast<int>(part.number("bar", 1)),
                        .count = static_cast<int>(part.number("for", 0)),
                        .lowest = keyOf(part.text("key", "60"))},
                       metre(part));
    std::vector<Note> notes;
    double at = 0;
    for (const auto& name : split(part.text("key", "60"), '+')) {
      notes.push_back({.at = at, .length = part.number("hold", .2), .key = keyOf(name), .force = part.number("force", .8)});
      at += part.number("every", 0);
    }
    return notes;
  }

  static double length(const SoundLayer& part, double otherwise) { return part.number("length", otherwise); }

  Samples source(const SoundLayer& part) {
    const std::string first = part.given.empty() ? "" : part.given[0];
    const Crowd crowd{.people = static_cast<int>(part.number("people", 60)), .vowels = part.text("vowels", "aeo"), .seed = chance_};
    if (part.kind == "play") return play(first, notes(part), part.number("bend", 0));
    if (part.kind == "tone")
      return tone(Glide(first), length(part, .1), wave(part.text("wave", "sine")), {part.number("trill", 0), part.number("deep", .03)});
    if (part.kind == "noise") return noise(length(part, .1), chance_);
    if (part.kind == "cheer") return cheer(crowd, length(part, 2), Glide(part.text("pitch", "220>330>260")), part.number("late", .3));
    if (part.kind == "murmur") return murmur(crowd, length(part, 10));
    if (part.kind == "sing") return sing(crowd, notes(part));
    if (part.kind == "sound") return Band(recipes_, side_).perform(recipes_.at(first));
    throw std::runtime_error("nobody knows how to " + part.kind);
  }

  static Wave wave(const std::string& name) {
    if (name == "sine") return Wave::Sine;
    if (name == "triangle") return Wave::Triangle;
    if (name == "square") return Wave::Square;
    if (name == "saw") return Wave::Saw;
    throw std::runtime_error("no wave is called " + name);
  }

  // All layers are equally loud but for their gain, whatever they are made of.
  void lay(Samples& all, const SoundLayer& part) {
    Samples sound = source(part);
    if (part.values.contains("speed")) sound = atSpeed(sound, Glide(part.text("speed")));
    if (part.values.contains("length")) sound.resize(samplesIn(part.number("length", 0)));
    if (part.values.contains("low")) lowPass(sound, Glide(part.text("low")));
    if (part.values.contains("high")) highPass(sound, Glide(part.text("high")));
    if (part.values.contains("decay")) decay(sound, part.number("decay", 1));
    fadeIn(sound, part.number("in", 0));
    fadeOut(sound, part.number("out", .003));
    sound = repeated(std::move(sound), part);
    const double at = part.number("at", 0);
    const double gain = factor(part.number("gain", 0) - loudness(sound)) * (1 + (side_ ? 1 : -1) * part.number("pan", 0));
    add(all, sound, at, gain);
    if (part.number("room", 0) > 0) add(toWalls_, sound, at, gain * part.number("room", 0));
  }

  // Repeats the sound at random moments, each time a little different and the late ones softer: claps, splinters, coins.
  Samples repeated(Samples sound, const SoundLayer& part) const {
    const auto times = static_cast<int>(part.number("times", 1));
    if (times < 2) return sound;
    std::minstd_rand random(chance_ + 1);
    const auto between = [&](double from, double to) { return from + (to - from) * static_cast<double>(random()) / 2147483646.; };
    Samples all;
    for (int i = 0; i < times; ++i) {
      const double late = between(0, 1);
      add(all, atSpeed(sound, Glide({between(.85, 1.2)})), late * part.number("within", 1), between(.4, 1) * (1 - .6 * late));
    }
    return all;
  }

  const Recipes& recipes_;
  const int side_;
  std::uint32_t chance_ = 0;
  Samples toWalls_;
};

std::uint64_t digestOf(const Recipes& recipes, const SoundRecipe& recipe, std::uint64_t all) {
  const auto take = [&](const Scope& values) {
    for (const auto& [key, value] : values) all = digest(key + "=" + value, all);
  };
  take(recipe.values);
  for (const auto& part : recipe.layers) {
    all = digest(part.kind + part.score, all);
    for (const auto& word : part.given) all = digest(word, all);
    take(part.values);
    if (part.kind == "sound") all = digestOf(recipes, recipes.at(part.given[0]), all);
  }
  return all;
}

std::string made(const Recipes& recipes, const SoundRecipe& recipe) {
  std::vector<Samples> sides;
  for (int side = 0; side < (recipe.values.contains("stereo") ? 2 : 1); ++side) sides.push_back(Band(recipes, side).perform(recipe));
  for (auto& side : sides) side.resize(sides[0].size());
  return recipe.file.ends_with(".wav") ? wav(sides) : ogg(sides);
}

}  // namespace

std::vector<Job> soundJobs(const fs::path& source) {
  const auto recipes = std::make_shared<Recipes>(readSoundRecipes(source / "audio/recipes.txt"));
  std::vector<Job> jobs;
  for (const auto& [file, recipe] : *recipes)
    jobs.push_back({.files = {"audio/" + file}, .digest = digestOf(*recipes, recipe, 0), .make = [recipes, &recipe = recipe] {
                      return std::vector{made(*recipes, recipe)};
                    }});
  return jobs;
}
