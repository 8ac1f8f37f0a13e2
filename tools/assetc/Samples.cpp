#include "Samples.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "Formula.h"
#include "Text.h"

namespace {

constexpr double kCeiling = .89;  // -1 dB

float asFloat(double value) { return static_cast<float>(value); }

// Weights frequencies by how well the ear hears them: the K-weighting that is usual for programme loudness.
class Ear {
 public:
  double hear(double sample) { return deep_.step(head_.step(sample)); }

 private:
  struct Section {
    std::array<double, 3> b;
    std::array<double, 2> a;
    double first = 0, second = 0;
    double step(double in) {
      const double out = b[0] * in + first;
      first = b[1] * in - a[0] * out + second;
      second = b[2] * in - a[1] * out;
      return out;
    }
  };
  Section head_{{1.53512485958697, -2.69169618940638, 1.19839281085285}, {-1.69065929318241, 0.73248077421585}};
  Section deep_{{1, -2, 1}, {-1.99004745483398, 0.99007225036621}};
};

float wave(Wave kind, double phase) {
  switch (kind) {
    case Wave::Sine:
      return asFloat(std::sin(2 * std::numbers::pi * phase));
    case Wave::Triangle:
      return asFloat(4 * std::abs(phase - .5) - 1);
    case Wave::Square:
      return phase < .5 ? .5f : -.5f;
    default:
      return asFloat(1 - 2 * phase);
  }
}

template <class Out>
void filter(Samples& sound, const Glide& frequency, Out out) {
  Filter filter;
  for (size_t i = 0; i < sound.size(); ++i) {
    if (i % 32 == 0) filter.tune(frequency.at(static_cast<double>(i) / static_cast<double>(sound.size())));
    filter.feed(sound[i]);
    sound[i] = out(filter);
  }
}

// A soft limiter: straight up to two thirds of the ceiling, then bending towards it.
float rounded(double sample) {
  constexpr double kStraight = kCeiling * 2 / 3, kRest = kCeiling - kStraight;
  const double size = std::abs(sample);
  return asFloat(size <= kStraight ? sample : std::copysign(kStraight + kRest * std::tanh((size - kStraight) / kRest), sample));
}

}  // namespace

double factor(double decibels) { return std::pow(10, decibels / 20); }
double decibels(double factor) { return 20 * std::log10(std::max(factor, 1e-9)); }

Glide::Glide(std::string_view text) {
  for (const auto& point : split(text, '>')) points_.push_back(number(point));
}

double Glide::at(double part) const {
  const double place = std::clamp(part, 0., 1.) * static_cast<double>(points_.size() - 1);
  const auto from = static_cast<size_t>(place), to = std::min(from + 1, points_.size() - 1);
  const double a = points_[from], b = points_[to], t = place - static_cast<double>(from);
  return a > 0 && b > 0 ? a * std::pow(b / a, t) : a + (b - a) * t;
}

void Filter::tune(double frequency) {
  g_ = std::tan(std::numbers::pi * std::clamp(frequency, 10., kRate * .45) / kRate);
  share_ = 1 / (1 + g_ * (g_ + damping_));
}

Samples tone(const Glide& frequency, double seconds, Wave kind, Trill trill) {
  Samples sound(samplesIn(seconds));
  double phase = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double stray = trill.rate ? std::sin(2 * std::numbers::pi * trill.rate * static_cast<double>(i) / kRate) : 0;
    sound[i] = wave(kind, phase) * asFloat(trill.rate ? .75 + .25 * stray : 1);
    phase += frequency.at(static_cast<double>(i) / static_cast<double>(sound.size())) * (1 + trill.deep * stray) / kRate;
    phase -= std::floor(phase);
  }
  return sound;
}

Samples noise(double seconds, std::uint32_t seed) {
  Samples sound(samplesIn(seconds));
  std::minstd_rand random(seed + 1);
  for (auto& sample : sound) sample = static_cast<float>(random()) / static_cast<float>(std::minstd_rand::max()) * 2 - 1;
  return sound;
}

void add(Samples& to, const Samples& sound, double at, double gain) {
  const size_t start = samplesIn(at);
  if (to.size() < start + sound.size()) to.resize(start + sound.size());
  for (size_t i = 0; i < sound.size(); ++i) to[start + i] += asFloat(sound[i] * gain);
}

void lowPass(Samples& sound, const Glide& frequency) {
  filter(sound, frequency, [](const Filter& f) { return f.low(); });
}

void highPass(Samples& sound, const Glide& frequency) {
  filter(sound, frequency, [](const Filter& f) { return f.high(); });
}

void fadeIn(Samples& sound, double seconds) {
  const size_t count = std::min(samplesIn(seconds), sound.size());
  for (size_t i = 0; i < count; ++i)
    sound[i] *= asFloat(.5 - .5 * std::cos(std::numbers::pi * static_cast<double>(i) / static_cast<double>(count)));
}

void fadeOut(Samples& sound, double seconds) {
  std::ranges::reverse(sound);
  fadeIn(sound, seconds);
  std::ranges::reverse(sound);
}

void decay(Samples& sound, double seconds) {
  const double keep = std::pow(10, -3 / (seconds * kRate));
  double level = 1;
  for (auto& sample : sound) sample *= asFloat(level), level *= keep;
}

Samples atSpeed(const Samples& sound, const Glide& speed) {
  Samples out;
  for (double at = 0; at + 3 < static_cast<double>(sound.size());) {
    const auto i = static_cast<size_t>(at);
    const double t = at - static_cast<double>(i), a = i ? sound[i - 1] : 0, b = sound[i], c = sound[i + 1], d = sound[i + 2];
    out.push_back(asFloat(b + .5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))));
    at += speed.at(at / static_cast<double>(sound.size()));
  }
  return out;
}

Samples inRoom(const Samples& sound, double seconds, int side) {
  // A feedback delay network: eight delay lines, each of which feeds all others. No length is a multiple of another.
  struct Way {
    Samples line;
    double keep, dull = 0;
    size_t at = 0;
  };
  std::vector<Way> ways;
  for (const int length : {1447, 1663, 1867, 2089, 2371, 2633, 2903, 3251})
    ways.push_back({.line = Samples(static_cast<size_t>(length + side * 37)), .keep = std::pow(10, -3. * length / (seconds * kRate))});
  Samples out(sound.size() + samplesIn(seconds));
  for (size_t i = 0; i < out.size(); ++i) {
    double in = i < sound.size() ? sound[i] : 0, sum = 0, sign = 1, back = 0;
    for (auto& way : ways) sum += way.dull += .6 * (way.line[way.at] * way.keep - way.dull);
    for (auto& way : ways) {
      back += sign * way.dull, sign = -sign;
      way.line[way.at] = asFloat(way.dull - sum / 4 + sign * in);
      if (++way.at == way.line.size()) way.at = 0;
    }
    out[i] = asFloat(back * .35);
  }
  return out;
}

Samples looped(const Samples& sound, double seconds) {
  Samples out(samplesIn(seconds));
  for (size_t i = 0; i < sound.size(); ++i) out[i % out.size()] += sound[i];
  return out;
}

Samples trimmed(const Samples& sound) {
  const auto above = [most = peak(sound)](double part) {
    return [level = asFloat(most * part)](float sample) { return std::abs(sample) > level; };
  };
  const auto first = std::ranges::find_if(sound, above(.003));
  return {first, std::find_if(sound.rbegin(), std::make_reverse_iterator(first), above(.005)).base()};
}

double peak(const Samples& sound) {
  double most = 0;
  for (const float sample : sound) most = std::max<double>(most, std::abs(sample));
  return most;
}

double loudness(const Samples& sound) {
  constexpr size_t kStep = kRate / 100, kSteps = 20;
  std::vector<double> energy(sound.size() / kStep + 1 + kSteps);
  Ear ear;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double heard = ear.hear(sound[i]);
    energy[i / kStep] += heard * heard;
  }
  double most = 0;
  for (size_t i = 0; i + kSteps <= energy.size(); ++i) {
    double sum = 0;
    for (size_t k = 0; k < kSteps; ++k) sum += energy[i + k];
    most = std::max(most, sum);
  }
  return decibels(std::sqrt(most / (kStep * kSteps)));
}

void makeLoud(Samples& sound, double target) {
  const Samples before = sound;
  double gain = factor(target - loudness(before));
  for (int tries = 0; tries < 6; ++tries) {
    for (size_t i = 0; i < sound.size(); ++i) sound[i] = rounded(before[i] * gain);
    gain *= factor(target - loudness(sound));
  }
  if (std::abs(loudness(sound) - target) > .5)
    throw std::runtime_error("can't be as loud as " + std::to_string(std::lround(target)) + " dB");
}
