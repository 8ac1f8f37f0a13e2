#pragma once

#include <functional>
#include <string>
#include <string_view>

enum class Loop { no, yes };

// The one background track and the sound effects, with the player's volume and switches.
class AudioManager {
 public:
  static AudioManager* getInstance();
  void playBackgroundMusic(std::string file, float volume);
  void playMenuBackgroundMusic();  // unless a track is meant to play already
  void stopBackgroundMusic();
  void setBackgroundMusicVolume(float v);
  float getBackgroundMusicVolume() const { return musicVolume; }
  void fadeMusic(float duration, float to, std::function<void()> done = {});  // ends early, without `done`, if the page changes

  void setVolume(float v);
  float getVolume() const { return masterVolume; }
  void setMute(bool m);
  bool isMuted() const { return muted; }
  void setMuteMusic(bool m);
  bool isMutedMusic() const { return musicMuted; }

  int playEffectInGame(std::string_view name, Loop loop, float volume);  // -1 = nothing plays
  void playEffect(std::string_view name, float volume = 1) { playEffectInGame(name, Loop::no, volume); }
  void stopEffect(int id);
  void playPopupOpenSound();

  void setWillResumeAudioOnFirstTouch() { resumeOnFirstTouch = true; }
  void checkWillResumeAudioOnFirstTouch();

  bool effectsHeld = false;  // while an online match catches up, or the pitch is cleared for the next one

 private:
  friend struct MusicHush;
  AudioManager() { init(); }
  void init();
  void applyMusicVolume();
  bool musicSilent() const { return muted || musicMuted || hushes_ > 0; }

  bool resumeOnFirstTouch = false;
  bool musicPlaying = false;
  bool musicMuted = false;
  bool muted = false;
  int musicId = -1;
  int hushes_ = 0;
  float musicVolume = 1;
  float masterVolume = 1;
  double lastPopupSoundTime = -1;
};

void sound(std::string_view name, float volume = 1);

struct MusicHush {  // the music is silent while one lives
  MusicHush();
  ~MusicHush();
  MusicHush(const MusicHush&) = delete;
  MusicHush& operator=(const MusicHush&) = delete;
};
