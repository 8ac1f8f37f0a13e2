// Sound effects and the one piece of music.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

struct Sound {
  float volume = 1;
  bool loop = false, music = false;  // music streams and replaces the running one
  std::function<void()> ended{};     // on the main thread, not after `stopSound`
};
int play(std::string_view file, Sound how = {});  // -1 = nothing plays
void pauseSound(int id);
void resumeSound(int id);
void stopSound(int id);
void soundVolume(int id, float v);
void pauseAllSound();
void resumeAllSound();
void preloadSound(std::string file, std::function<void(bool)> done);

}  // namespace engine
