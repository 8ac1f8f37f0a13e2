#include "Keys.h"

#include <SDL_keyboard.h>

#include <string_view>

namespace engine {

namespace {

constexpr struct {
  int key, code;
} namedKeys[] = {
    {SDLK_PAUSE, 1},        {SDLK_SCROLLLOCK, 2},     {SDLK_PRINTSCREEN, 3},  {SDLK_ESCAPE, 6},
    {SDLK_AC_BACK, 6},      {SDLK_BACKSPACE, 7},      {SDLK_TAB, 8},          {SDLK_CAPSLOCK, 11},
    {SDLK_LSHIFT, 12},      {SDLK_RSHIFT, 13},        {SDLK_LCTRL, 14},       {SDLK_RCTRL, 15},
    {SDLK_LALT, 16},        {SDLK_RALT, 17},          {SDLK_APPLICATION, 18}, {SDLK_INSERT, 20},
    {SDLK_HOME, 21},        {SDLK_PAGEUP, 22},        {SDLK_DELETE, 23},      {SDLK_END, 24},
    {SDLK_PAGEDOWN, 25},    {SDLK_LEFT, 26},          {SDLK_RIGHT, 27},       {SDLK_UP, 28},
    {SDLK_DOWN, 29},        {SDLK_NUMLOCKCLEAR, 30},  {SDLK_KP_PLUS, 31},     {SDLK_KP_MINUS, 32},
    {SDLK_KP_MULTIPLY, 33}, {SDLK_KP_DIVIDE, 34},     {SDLK_KP_ENTER, 35},    {SDLK_SPACE, 59},
    {SDLK_QUOTE, 67},       {SDLK_COMMA, 72},         {SDLK_MINUS, 73},       {SDLK_PERIOD, 74},
    {SDLK_SLASH, 75},       {SDLK_SEMICOLON, 87},     {SDLK_EQUALS, 89},      {SDLK_LEFTBRACKET, 119},
    {SDLK_BACKSLASH, 120},  {SDLK_RIGHTBRACKET, 121}, {SDLK_BACKQUOTE, 123},  {SDLK_RETURN, 164},
};

int codeOf(int key) {
  if (key >= SDLK_a && key <= SDLK_z) return 124 + key - SDLK_a;
  if (key >= SDLK_0 && key <= SDLK_9) return 76 + key - SDLK_0;
  if (key >= SDLK_F1 && key <= SDLK_F12) return 47 + key - SDLK_F1;
  for (auto& named : namedKeys)
    if (named.key == key) return named.code;
  return 0;
}

// What a key of the main block has printed on it in the US layout, for which the game's keys were chosen.
int usKey(int place) {
  constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyz1234567890", marks = "-=[]\\\\;'`,./";
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_0) return letters[size_t(place - SDL_SCANCODE_A)];
  if (place >= SDL_SCANCODE_MINUS && place <= SDL_SCANCODE_SLASH) return marks[size_t(place - SDL_SCANCODE_MINUS)];
  return place == SDL_SCANCODE_NONUSBACKSLASH ? SDLK_BACKSLASH : 0;
}

int keypadKey(int key, bool numLock) {
  constexpr int moves[] = {SDLK_END, SDLK_DOWN, SDLK_PAGEDOWN, SDLK_LEFT, 0, SDLK_RIGHT, SDLK_HOME, SDLK_UP, SDLK_PAGEUP, SDLK_INSERT};
  if (key == SDLK_KP_PERIOD) return numLock ? SDLK_PERIOD : SDLK_DELETE;
  if (key < SDLK_KP_1 || key > SDLK_KP_0) return key;
  return numLock ? SDLK_0 + (key - SDLK_KP_1 + 1) % 10 : moves[key - SDLK_KP_1];
}

}  // namespace

int keyCode(int sdlKey, int sdlPlace, bool numLock) {
  bool digit = sdlPlace >= SDL_SCANCODE_1 && sdlPlace <= SDL_SCANCODE_0;  // some layouts print them on the shifted side
  if (int code = digit ? 0 : codeOf(keypadKey(sdlKey, numLock))) return code;
  return codeOf(usKey(sdlPlace));
}

}  // namespace engine
