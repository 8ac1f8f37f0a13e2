// What the mixer really does with the music.
#pragma once

#include <dlfcn.h>

template <class... A>
int mixer(const char* function, A... args) {
  return reinterpret_cast<int (*)(A...)>(dlsym(RTLD_DEFAULT, function))(args...);
}

inline int loudness() {
  return mixer("Mix_PausedMusic") || !mixer("Mix_PlayingMusic") ? 0 : (mixer("Mix_VolumeMusic", -1) * 100 + 64) / 128;
}
