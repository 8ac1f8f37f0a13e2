// The numbers by which the game knows keys.
#pragma once

namespace engine {

// Keys that matter outside the match's controls, too.
namespace keycode {
inline constexpr int back = 6;
inline constexpr int backspace = 7;
inline constexpr int tab = 8;
inline constexpr int home = 21;
inline constexpr int del = 23;
inline constexpr int end = 24;
inline constexpr int left = 26;
inline constexpr int right = 27;
inline constexpr int keypadEnter = 35;
inline constexpr int enter = 164;
inline constexpr int firstMouseButton = 1000;
}  // namespace keycode

// The game's number of a key: by what is printed on it, or by its place where the layout has other letters. 0 = none.
int keyCode(int sdlKey, int sdlPlace, bool numLock);

}  // namespace engine
