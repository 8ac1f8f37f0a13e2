#pragma once
#include <cstdint>
#include <random>
#include <string_view>
#include <utility>
#include <vector>

// One channel at the rate of the game's sound device, so that nothing is converted there and loops stay whole.
using Samples = std::vector<float>;
inline constexpr int kRate = 48000;

inline size_t samplesIn(double seconds) { return static_cast<size_t>(seconds * kRate + .5); }
inline double seconds(const Samples& sound) { return static_cast<double>(sound.size()) / kRate; }
double factor(double decibels);
double decibels(double factor);

// A value that changes over time: "440" stays, "180>60" glides evenly for the ear, "180>300>60" by way of 300.
class Glide {
 public:
  Glide(std::vector<double> points) : points_(std::move(points)) {}
  explicit Glide(std::string_view text);
  double at(double part) const;  // from 0 to 1

 private:
  std::vector<double> points_;
};

// Two poles; its frequency may change from sample to sample.
class Filter {
 public:
  explicit Filter(double resonance = .7) : damping_(1 / resonance) {}
  void tune(double frequency);
  void feed(float sample) {
    const double band = (first_ + g_ * (sample - second_)) * share_, low = second_ + g_ * band;
    first_ = 2 * band - first_;
    second_ = 2 * low - second_;
    low_ = static_cast<float>(low), band_ = static_cast<float>(band), high_ = static_cast<float>(sample - damping_ * band - low);
  }
  float low() const { return low_; }
  float band() const { return band_ * static_cast<float>(damping_); }  // as loud as what goes in, at its frequency
  float high() const { return high_; }

 private:
  double damping_, g_ = 0, share_ = 1, first_ = 0, second_ = 0;
  float low_ = 0, band_ = 0, high_ = 0;
};

enum class Wave { Sine, Triangle, Square, Saw };
struct Trill {
  double rate = 0, deep = .03;  // times a second, and by which part the tone strays; it grows softer in between
};
Samples tone(const Glide& frequency, double seconds, Wave wave, Trill trill = {});
Samples noise(double seconds, std::uint32_t seed);

void add(Samples& to, const Samples& sound, double at, double gain = 1);
void lowPass(Samples& sound, const Glide& frequency);
void highPass(Samples& sound, const Glide& frequency);
void fadeIn(Samples& sound, double seconds);
void fadeOut(Samples& sound, double seconds);
void decay(Samples& sound, double seconds);                      // by 60 dB in that time
Samples atSpeed(const Samples& sound, const Glide& speed);       // twice as fast is an octave higher
Samples inRoom(const Samples& sound, double seconds, int side);  // only what comes back from the walls
Samples looped(const Samples& sound, double seconds);            // what rings on beyond the end is laid over the beginning
Samples trimmed(const Samples& sound);                           // without silence at either end

double peak(const Samples& sound);
double loudness(const Samples& sound);         // in dB: of its loudest fifth of a second, as ears weigh frequencies
void makeLoud(Samples& sound, double target);  // loud peaks are rounded off instead of cut
