#pragma once

namespace engine {

// The game's number of a key: by what is printed on it, or by its place where the layout has other letters. 0 = none.
int keyCode(int sdlKey, int sdlPlace, bool numLock);

}  // namespace engine
