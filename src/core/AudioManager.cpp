#include "AudioManager.h"

#include <algorithm>

#include "Delegate.h"
#include "Stored.h"
#include "Words.h"
#include "engine/App.h"
#include "engine/Audio.h"
#include "engine/Clock.h"

namespace {
Stored<double> volumeSetting() { return Stored<double>("config/volume", 1); }
Stored<bool> musicSetting() { return Stored<bool>("config/muteMusic"); }
Stored<bool> muteSetting() { return Stored<bool>("config/mute"); }
}  // namespace

AudioManager* AudioManager::getInstance() {
  static auto* instance = new AudioManager;
  return instance;
}

void AudioManager::init() {
  masterVolume = std::clamp(float(volumeSetting()), 0.f, 1.f);
  musicMuted = musicSetting();
  muted = muteSetting();
  engine::onAnyTouch([this] { checkWillResumeAudioOnFirstTouch(); });
}

void AudioManager::applyMusicVolume() { engine::soundVolume(musicId, musicSilent() ? 0 : musicVolume * masterVolume); }

void AudioManager::playBackgroundMusic(std::string file, float volume) {
  musicPlaying = true;
  musicVolume = volume;
  engine::stopSound(musicId);
  // Started anew at each end, so that a change of volume carries over.
  auto again = [this, file] {
    if (musicPlaying) playBackgroundMusic(file, musicVolume);
  };
  musicId = engine::play(file, {.volume = musicSilent() ? 0 : volume * masterVolume, .music = true, .ended = again});
}

void AudioManager::playMenuBackgroundMusic() {
  const int page = delegate()->pageState;
  if ((page == pages::Modes || page == pages::Menu) && !musicPlaying) playBackgroundMusic("music.mp3", .5f);
}

void AudioManager::stopBackgroundMusic() {
  musicPlaying = false;
  engine::stopSound(musicId);
}

void AudioManager::setBackgroundMusicVolume(float v) {
  musicVolume = v;
  applyMusicVolume();
}

void AudioManager::fadeMusic(float duration, float to, std::function<void()> done) {
  auto step = [this](float v) {
    if (!musicSilent()) engine::soundVolume(musicId, v * masterVolume);
  };
  auto end = [this, to, done] {
    musicVolume = to;
    engine::fire(done);
  };
  engine::page()->run(engine::sequence(engine::tween(musicVolume, to, duration, step), engine::call(end)));
}

void AudioManager::setVolume(float v) {
  masterVolume = std::clamp(v, 0.f, 1.f);
  applyMusicVolume();
  volumeSetting() = masterVolume;
}

void AudioManager::setMuteMusic(bool m) {
  musicMuted = m;
  if (m) {
    engine::pauseSound(musicId);
  } else {
    engine::resumeSound(musicId);
    if (muted) setMute(false);
  }
  applyMusicVolume();
  musicSetting() = musicMuted;
}

void AudioManager::setMute(bool m) {
  muted = m;
  if (m) engine::pauseAllSound();
  setMuteMusic(m);
  muteSetting() = muted;
}

int AudioManager::playEffectInGame(std::string_view name, Loop loop, float volume) {
  if (muted || effectsHeld) return -1;
  return engine::play("audio/" + std::string(name), {.volume = volume * masterVolume, .loop = loop == Loop::yes});
}

void AudioManager::stopEffect(int id) { engine::stopSound(id); }

void AudioManager::playPopupOpenSound() {
  const double now = engine::seconds();
  if (now <= lastPopupSoundTime + .5) return;
  playEffect("popupOpen.wav", .5f);
  lastPopupSoundTime = now;
}

void AudioManager::checkWillResumeAudioOnFirstTouch() {
  if (!resumeOnFirstTouch) return;
  resumeOnFirstTouch = false;
  if (muted) return;
  engine::resumeAllSound();
  if (musicMuted) engine::pauseSound(musicId);
}

void sound(std::string_view name, float volume) { AudioManager::getInstance()->playEffect(name, volume); }

MusicHush::MusicHush() {
  ++AudioManager::getInstance()->hushes_;
  AudioManager::getInstance()->applyMusicVolume();
}

MusicHush::~MusicHush() {
  --AudioManager::getInstance()->hushes_;
  AudioManager::getInstance()->applyMusicVolume();
}
