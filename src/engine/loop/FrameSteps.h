#pragma once

#include <cstdint>

// What a frame is made of beside nodes and input; `Loop` calls it.
namespace engine {

void beginFrame(float dt);  // comes first, so that what starts in this frame counts from here
uint32_t frameNumber();     // of the frame begun last
void fireTimers();
void dropTimers();          // all of them, when the program ends
void stepSound();           // tells listeners whose sound has ended
void lookForSoundDevice();  // if there was none before; sounds that play start again

inline constexpr double frameRounding = 1e-4;  // sums of frame times fall a hair short of round numbers

}  // namespace engine
