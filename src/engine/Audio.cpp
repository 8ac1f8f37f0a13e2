#include "Audio.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <memory>

#include "App.h"
#include "Clock.h"
#include "Files.h"
#include "engine/files/Missing.h"
#include "engine/loop/FrameSteps.h"
#include "engine/loop/TestRig.h"
#include "engine/loop/Workers.h"

namespace engine {

namespace {

constexpr int mostEffects = 64, musicChannel = -1;
using Samples = std::shared_ptr<Mix_Chunk>;

struct Voice {
  int id, channel;
  std::string path;
  float volume;
  bool loop;
  std::function<void()> ended;
  Samples samples{};
  bool paused = false;
  double left = 0, since = 0;  // seconds still to play, and the time from which they count
};

struct Sounds {
  std::map<std::string, Samples> loaded;  // by the path of the file
  std::vector<Voice> voices;              // the oldest first
  Mix_Music* music = nullptr;
  std::vector<std::string> played;
  int lastId = 0;
  bool testing = false, open = false, unheard = false;
};

Sounds& sounds() {
  static Sounds& all = *new Sounds;  // the sound thread may outlive everything else
  return all;
}

bool openDevice() { return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudioDevice(48000, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0; }

// Without a device the sounds play into nothing, so that whoever waits for their end still hears of it.
void openSound() {
  auto& all = sounds();
  if (std::exchange(all.open, true)) return;
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // or SDL turns SIGTERM into an event, which nobody reads without a window
  if (all.testing) SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  const bool told = all.unheard;
  all.unheard = !openDevice();
  if (all.unheard) {
    if (!told) std::fprintf(stderr, "No sound device: %s\n", SDL_GetError());
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    openDevice();
  }
  Mix_Init(MIX_INIT_OGG | MIX_INIT_MP3);
  Mix_AllocateChannels(mostEffects);
}

void closeSound() {
  auto& all = sounds();
  if (!std::exchange(all.open, false)) return;
  decoders().settle();  // they need the device's format
  if (all.music) Mix_FreeMusic(std::exchange(all.music, nullptr));
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

Samples decode(const std::string& path) {
  auto* chunk = Mix_LoadWAV_RW(SDL_RWFromFile(path.c_str(), "rb"), 1);
  return chunk ? Samples(chunk, Mix_FreeChunk) : nullptr;
}

Samples samplesOf(const std::string& path) {
  auto& loaded = sounds().loaded;
  if (auto kept = loaded.find(path); kept != loaded.end()) return kept->second;
  auto samples = decode(path);
  if (samples) loaded[path] = samples;
  return samples;
}

double length(const Mix_Chunk& samples) {
  int rate = 48000, channels = 2;
  uint16_t format = AUDIO_S16SYS;
  Mix_QuerySpec(&rate, &format, &channels);
  return double(samples.alen) / (rate * channels * (SDL_AUDIO_BITSIZE(format) / 8));
}

void applyVolume(const Voice& v) {
  const int level = int(std::clamp(v.volume, 0.f, 1.f) * MIX_MAX_VOLUME + 0.5f);
  if (v.channel == musicChannel)
    Mix_VolumeMusic(level);
  else
    Mix_Volume(v.channel, level);
}

void halt(const Voice& v) {
  if (v.channel == musicChannel)
    Mix_HaltMusic();
  else
    Mix_HaltChannel(v.channel);
}

bool over(const Voice& v) {
  if (sounds().testing) return !v.loop && !v.paused && seconds() - v.since >= v.left;
  return v.channel == musicChannel ? !Mix_PlayingMusic() : !Mix_Playing(v.channel);
}

void pause(Voice& v) {
  if (std::exchange(v.paused, true)) return;
  v.left -= seconds() - v.since;
  if (v.channel == musicChannel)
    Mix_PauseMusic();
  else
    Mix_Pause(v.channel);
}

void resume(Voice& v) {
  if (!std::exchange(v.paused, false)) return;
  v.since = seconds();
  if (v.channel == musicChannel)
    Mix_ResumeMusic();
  else
    Mix_Resume(v.channel);
}

Voice* voice(int id) {
  for (auto& v : sounds().voices)
    if (v.id == id) return &v;
  return nullptr;
}

void forget(const Voice& v) { sounds().voices.erase(sounds().voices.begin() + (&v - sounds().voices.data())); }

void dropMusic() {
  auto& all = sounds();
  std::erase_if(all.voices, [](const Voice& v) { return v.channel == musicChannel; });
  if (all.music) Mix_FreeMusic(all.music);
  all.music = nullptr;
}

Mix_Music* openMusic(const Voice& v) {
  return Mix_LoadMUS_RW(SDL_RWFromFile(v.path.c_str(), "rb"), 1);  // finds the format by the content, not by the name
}

bool loadMusic(Voice& v) {
  Mix_Music* music = openMusic(v);
  if (!music) return false;
  dropMusic();
  sounds().music = music;
  v.left = Mix_MusicDuration(music);
  return true;
}

// A free channel. If there is none, ends the oldest effect, and tells its listener in the next frame.
int freeChannel() {
  auto& voices = sounds().voices;
  std::vector<bool> taken(mostEffects);
  for (auto& v : voices)
    if (v.channel != musicChannel) taken[v.channel] = true;
  auto free = std::find(taken.begin(), taken.end(), false);
  if (free != taken.end()) return int(free - taken.begin());
  auto oldest = std::find_if(voices.begin(), voices.end(), [](const Voice& v) { return v.channel != musicChannel; });
  int channel = oldest->channel;
  halt(*oldest);
  if (oldest->ended) post(std::move(oldest->ended));
  voices.erase(oldest);
  return channel;
}

bool loadEffect(Voice& v) {
  v.samples = samplesOf(v.path);
  if (!v.samples) return false;
  v.left = length(*v.samples);
  v.channel = freeChannel();
  return true;
}

bool start(const Voice& v) {
  applyVolume(v);
  int times = v.loop ? -1 : 0;
  return v.channel == musicChannel ? Mix_PlayMusic(sounds().music, times) == 0 : Mix_PlayChannel(v.channel, v.samples.get(), times) >= 0;
}

}  // namespace

int play(std::string_view file, Sound how) {
  auto& all = sounds();
  std::string path = findFile(file);
  if (!path.empty()) openSound();
  Voice v{++all.lastId, musicChannel, std::move(path), how.volume, how.loop, std::move(how.ended)};
  const bool loaded = !v.path.empty() && (how.music ? loadMusic(v) : loadEffect(v));
  if (!loaded) {
    reportMissing("sound", file);
    return -1;
  }
  if (!start(v)) return -1;
  v.since = seconds();
  if (all.testing) all.played.emplace_back(file);
  all.voices.push_back(std::move(v));
  return all.lastId;
}

void pauseSound(int id) {
  if (auto* v = voice(id)) pause(*v);
}

void resumeSound(int id) {
  if (auto* v = voice(id)) resume(*v);
}

void stopSound(int id) {
  if (auto* v = voice(id)) {
    halt(*v);
    forget(*v);
  }
}

void soundVolume(int id, float volume) {
  if (auto* v = voice(id)) {
    v->volume = volume;
    applyVolume(*v);
  }
}

void pauseAllSound() { std::for_each(sounds().voices.begin(), sounds().voices.end(), pause); }

void resumeAllSound() { std::for_each(sounds().voices.begin(), sounds().voices.end(), resume); }

void preloadSound(std::string file, std::function<void(bool)> done) {
  std::string path = findFile(file);
  auto deliver = [path, file = std::move(file), done = std::move(done)](const Samples& samples) {
    if (samples)
      sounds().loaded.emplace(path, samples);
    else
      reportMissing("sound", file);
    fire(done, bool(samples));
  };
  const auto loaded = sounds().loaded.find(path);
  if (path.empty() || loaded != sounds().loaded.end())
    return post([deliver = std::move(deliver), samples = path.empty() ? nullptr : loaded->second] { deliver(samples); });
  openSound();
  decoders().run([path] { return decode(path); }, std::move(deliver));
}

void stepSound() {
  std::vector<int> ended;
  for (const Voice& v : sounds().voices)
    if (over(v)) ended.push_back(v.id);
  for (int id : ended) {
    auto* v = voice(id);  // null if another sound's listener has stopped it
    if (!v) continue;
    const auto listener = std::move(v->ended);
    forget(*v);
    fire(listener);
  }
}

void lookForSoundDevice() {
  auto& all = sounds();
  if (!all.unheard) return;
  closeSound();
  SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  openSound();
  for (Voice& v : all.voices) {
    if (v.channel == musicChannel) all.music = openMusic(v);
    start(v);
    v.since = seconds();
    if (std::exchange(v.paused, false)) pause(v);
  }
}

void testSound() {
  auto& all = sounds();
  closeSound();
  all = {};
  all.testing = true;
}

const std::vector<std::string>& soundsPlayed() { return sounds().played; }

}  // namespace engine
