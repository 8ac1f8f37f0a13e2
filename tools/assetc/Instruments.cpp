#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <stdexcept>

#include "Notes.h"

namespace {

constexpr const char* kFont = "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3";  // of the package fluidr3mono-gm-soundfont
constexpr int kWidestBend = 24;

struct Close {
  void operator()(fluid_settings_t* settings) const { delete_fluid_settings(settings); }
  void operator()(fluid_synth_t* synth) const { delete_fluid_synth(synth); }
};

// The synthesizers share what they have loaded of the font, and that isn't thread-safe.
std::mutex loading;

class Player {
 public:
  Player() : settings_(new_fluid_settings()) {
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", kRate);
    fluid_settings_setnum(settings_.get(), "synth.gain", 1);
    fluid_settings_setint(settings_.get(), "synth.reverb.active", 0);
    fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
    fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1);
    const std::lock_guard hold(loading);
    synth_.reset(new_fluid_synth(settings_.get()));
    font_ = fluid_synth_sfload(synth_.get(), kFont, 0);
    if (font_ < 0) throw std::runtime_error(std::string("can't read ") + kFont);
    fluid_synth_pitch_wheel_sens(synth_.get(), 0, kWidestBend);
  }

  ~Player() {
    const std::lock_guard hold(loading);
    synth_.reset();
  }

  void take(const std::string& instrument) {
    auto* presets = fluid_synth_get_sfont_by_id(synth_.get(), font_);
    fluid_sfont_iteration_start(presets);
    while (auto* preset = fluid_sfont_iteration_next(presets))
      if (fluid_preset_get_name(preset) == instrument) {
        const int bank = fluid_preset_get_banknum(preset), number = fluid_preset_get_num(preset);
        const std::lock_guard hold(loading);
        fluid_synth_set_channel_type(synth_.get(), 0, bank == 128 ? CHANNEL_TYPE_DRUM : CHANNEL_TYPE_MELODIC);
        fluid_synth_program_select(synth_.get(), 0, font_, bank, number);
        return;
      }
    throw std::runtime_error("the sound font has no " + instrument);
  }

  void bend(double keys) { fluid_synth_pitch_bend(synth_.get(), 0, 8192 + static_cast<int>(std::lround(keys * 8191 / kWidestBend))); }
  void press(int key, double force) { fluid_synth_noteon(synth_.get(), 0, key, std::clamp(static_cast<int>(force * 127), 1, 127)); }
  void release(int key) { fluid_synth_noteoff(synth_.get(), 0, key); }
  void silence() { fluid_synth_all_sounds_off(synth_.get(), -1); }

  void sound(Samples& to, size_t until) {
    const auto from = to.size();
    if (until <= from) return;
    Samples other(until - from);
    to.resize(until);
    fluid_synth_write_float(synth_.get(), static_cast<int>(other.size()), &to[from], 0, 1, other.data(), 0, 1);
    for (size_t i = 0; i < other.size(); ++i) to[from + i] += other[i];
  }

 private:
  std::unique_ptr<fluid_settings_t, Close> settings_;
  std::unique_ptr<fluid_synth_t, Close> synth_;
  int font_ = 0;
};

}  // namespace

Samples play(const std::string& instrument, const std::vector<Note>& notes, double bend) {
  static const bool quiet = (fluid_set_log_function(FLUID_WARN, nullptr, nullptr), true);
  static_cast<void>(quiet);
  constexpr double kRingsOn = 4;
  constexpr size_t kBlock = 64;  // samples that the synthesizer makes at a time; whole blocks let the next notes begin with a new one
  thread_local Player player;
  player.take(instrument);
  std::multimap<double, std::function<void()>> events;
  double end = 0;
  for (const auto& note : notes) {
    const int key = static_cast<int>(std::lround(note.key));
    const double off = note.key - key;
    events.emplace(note.at, [&note, key, off] { player.bend(off), player.press(key, note.force); });
    for (double part = .02; bend && part < 1; part += .02)
      events.emplace(note.at + part * note.length, [off, by = bend * part] { player.bend(off + by); });
    events.emplace(note.at + note.length - .001, [key] { player.release(key); });
    end = std::max(end, note.at + note.length);
  }
  Samples sound;
  for (const auto& [at, event] : events) {
    player.sound(sound, samplesIn(at));
    event();
  }
  player.sound(sound, (samplesIn(end + kRingsOn) / kBlock + 1) * kBlock);
  player.silence();
  return sound;
}
