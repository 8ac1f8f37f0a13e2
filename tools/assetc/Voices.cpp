#include "Voices.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numbers>
#include <stdexcept>

namespace {

// The formants of each vowel, in Hz.
const std::map<char, std::array<double, 3>> kMouths{
    {'a', {730, 1150, 2500}}, {'e', {530, 1800, 2550}}, {'i', {290, 2250, 3000}}, {'o', {530, 850, 2450}}, {'u', {320, 800, 2300}}};
constexpr int kSizes = 3;              // of heads
constexpr double kTurn = 4294967296.;  // a full turn of a 32-bit phase, which wraps around by itself

class Chance {
 public:
  explicit Chance(std::uint32_t seed) : random_(seed * 7919 + 1) {}
  double between(double from, double to) { return from + (to - from) * static_cast<double>(random_()) / 2147483646.; }
  size_t below(size_t count) { return static_cast<size_t>(between(0, static_cast<double>(count) - 1e-6)); }

 private:
  std::minstd_rand random_;
};

struct Call {
  double at, length;
  Glide pitch;
  char vowel;
  int size;
  double loud, rise;  // seconds until it is as loud
};

// Voices with the same mouth go through its filters together.
class Choir {
 public:
  Choir(std::uint32_t seed, double seconds) : chance_(seed), length_(samplesIn(seconds)) {}

  void call(const Call& call) {
    if (!kMouths.contains(call.vowel)) throw std::runtime_error(std::string("no vowel is called ") + call.vowel);
    Samples& mouth = mouths_.try_emplace({call.vowel, call.size}, length_).first->second;
    const size_t start = samplesIn(call.at), count = samplesIn(call.length);
    if (mouth.size() < start + count) mouth.resize(start + count);
    const double tremble = chance_.between(4.5, 6.5), trembles = chance_.between(0, 6);
    auto phase = static_cast<std::uint32_t>(chance_.between(0, kTurn));
    constexpr size_t kStretch = 64;
    for (size_t from = 0; from < count; from += kStretch) {
      const double now = static_cast<double>(from) / kRate, left = call.length - now;
      const double shake = 1 + .012 * std::sin(2 * std::numbers::pi * tremble * now + trembles) + chance_.between(-.008, .008);
      const auto step = static_cast<std::uint32_t>(call.pitch.at(now / call.length) * shake / kRate * kTurn);
      const auto level = static_cast<float>(call.loud * std::min({1., now / call.rise, left / (.3 * call.length)}) * 2 / kTurn);
      for (size_t i = from; i < std::min(from + kStretch, count); ++i, phase += step)
        mouth[start + i] += level * static_cast<float>(static_cast<std::int32_t>(phase));
    }
  }

  Samples sound() {
    Samples all;
    for (auto& [mouth, voices] : mouths_) {
      for (auto& sample : voices) sample *= static_cast<float>(chance_.between(.4, 1.6));  // breath
      constexpr std::array<float, 3> kLevels{1, .7f, .35f};
      for (size_t k = 0; k < 3; ++k) {
        Filter filter(k ? 9 : 6);
        filter.tune(kMouths.at(mouth.first)[k] * (.94 + .1 * mouth.second));
        all.resize(std::max(all.size(), voices.size()));
        for (size_t i = 0; i < voices.size(); ++i) filter.feed(voices[i]), all[i] += filter.band() * kLevels[k];
      }
    }
    return all;
  }

 private:
  Chance chance_;
  const size_t length_;  // the least number of samples to make
  std::map<std::pair<char, int>, Samples> mouths_;
};

double higher(double keys) { return std::pow(2, keys / 12); }

// Bigger heads have lower voices.
double voiceOf(int size, Chance& chance) { return higher(4. * size - 5 + chance.between(-2.5, 2.5)); }

}  // namespace

Samples cheer(const Crowd& crowd, double seconds, const Glide& pitch, double late) {
  Chance chance(crowd.seed);
  Choir choir(crowd.seed, seconds);
  for (int i = 0; i < crowd.people; ++i) {
    const int size = i % kSizes;
    const double at = late * std::pow(chance.between(0, 1), 1.5), voice = voiceOf(size, chance);
    const double length = (seconds - at) * chance.between(.55, 1);
    choir.call(
        {.at = at,
         .length = length,
         .pitch = Glide({pitch.at(0) * voice, pitch.at(.25) * voice, pitch.at(.5) * voice, pitch.at(.75) * voice, pitch.at(1) * voice}),
         .vowel = crowd.vowels[chance.below(crowd.vowels.size())],
         .size = size,
         .loud = chance.between(.3, 1),
         .rise = chance.between(.04, .15)});
  }
  return choir.sound();
}

Samples murmur(const Crowd& crowd, double seconds) {
  Chance chance(crowd.seed);
  Choir choir(crowd.seed, seconds);
  for (int i = 0; i < crowd.people; ++i) {
    const int size = i % kSizes;
    const double voice = 130 * voiceOf(size, chance), loud = std::pow(chance.between(.3, 1), 2);
    double mood = 1;  // of the sentence
    for (double at = chance.between(0, 1); at < seconds;) {
      const double length = chance.between(.1, .28), from = voice * mood * higher(chance.between(-2, 3));
      choir.call({.at = at,
                  .length = length,
                  .pitch = Glide({from, from * higher(chance.between(-3, 1))}),
                  .vowel = crowd.vowels[chance.below(crowd.vowels.size())],
                  .size = size,
                  .loud = loud * mood * chance.between(.6, 1),
                  .rise = .03});
      at += length * chance.between(.9, 1.1);
      if (chance.between(0, 1) < .14) at += chance.between(.2, 1.6), mood = chance.between(.9, 1.5);
    }
  }
  return choir.sound();
}

Samples sing(const Crowd& crowd, const std::vector<Note>& notes) {
  Chance chance(crowd.seed);
  Choir choir(crowd.seed, notes.back().at + notes.back().length);
  for (int i = 0; i < crowd.people; ++i) {
    const int size = i % kSizes;
    const double late = chance.between(0, .09), off = chance.between(-.35, .35), loud = chance.between(.4, 1);
    for (size_t k = 0; k < notes.size(); ++k) {
      const double pitch = 440 * higher(notes[k].key + off - 69 + (size == 2 ? 12 : 0));
      choir.call({.at = notes[k].at + late + chance.between(0, .03),
                  .length = notes[k].length * chance.between(.9, 1),
                  .pitch = Glide({pitch * higher(-1.5), pitch, pitch, pitch, pitch * higher(-.5)}),
                  .vowel = crowd.vowels[k % crowd.vowels.size()],
                  .size = size,
                  .loud = loud * notes[k].force,
                  .rise = .05});
    }
  }
  return choir.sound();
}
