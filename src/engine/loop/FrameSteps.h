#pragma once

#include <cstdint>

// What a frame is made of beside nodes and input; `Loop` calls it.
namespace engine {

void beginFrame(float dt);  // comes first, so that what starts in this frame counts from here
uint32_t frameNumber();     // of the frame begun last
void fireTimers();
void dropTimers();          // all of them, when the program ends
void stepSound();           // tells whose sound has ended
void lookForSoundDevice();  // where there was none before; what plays then begins anew

inline constexpr double frameRounding = 1e-4;  // sums of frame times fall a hair short of round numbers

}  // namespace engine
