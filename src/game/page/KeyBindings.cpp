#include "KeyBindings.h"

#include <array>
#include <map>

#include "core/Stored.h"
#include "core/Words.h"

namespace {

struct KeyDefault {
  KeyAction action;
  const char* name;
  int key;
};
constexpr std::array<KeyDefault, 11> keyDefaults{{
    {KeyAction::moveLeft, "Move Left", 124},        // A
    {KeyAction::moveRight, "Move Right", 127},      // D
    {KeyAction::jump, "Jump", 59},                  // Space
    {KeyAction::highKick, "High Kick", 146},        // W
    {KeyAction::lowKick, "Low Kick", 142},          // S
    {KeyAction::superPowers, "Super Powers", 140},  // Q
    {KeyAction::topPower, "Top Power", 77},         // 1
    {KeyAction::middlePower, "Middle Power", 78},   // 2
    {KeyAction::bottomPower, "Bottom Power", 79},   // 3
    {KeyAction::smileys, "Smileys", 143},           // T
    {KeyAction::chat, "Chat", 164},                 // Enter
}};

bool isKeyAction(KeyAction action) { return action >= KeyAction::moveLeft && action <= KeyAction::chat; }

Stored<int> binding(KeyAction action) { return Stored<int>(sformat("key_%d", int(action)), keyDefaults[size_t(action) - 1].key); }

}  // namespace

int KeyBindings::get(KeyAction action) { return isKeyAction(action) ? binding(action).get() : 0; }

void KeyBindings::set(KeyAction action, int key) {
  if (!isKeyAction(action)) return;
  StoreTogether together;
  const int oldKey = get(action);
  for (const KeyDefault& other : keyDefaults)
    if (get(other.action) == key) binding(other.action) = oldKey;
  binding(action) = key;
}

void KeyBindings::reset() {
  StoreTogether together;
  for (const KeyDefault& one : keyDefaults) binding(one.action) = one.key;
}

KeyAction KeyBindings::actionFor(int key) {
  for (const KeyDefault& one : keyDefaults)
    if (get(one.action) == key) return one.action;
  return KeyAction::none;
}

bool KeyBindings::canBind(int key) {
  constexpr int back = 6, fullScreen = 57;
  return key != 0 && key != back && key != fullScreen;
}

std::string KeyBindings::actionName(KeyAction action) { return isKeyAction(action) ? tr(keyDefaults[size_t(action) - 1].name) : ""; }

std::string KeyBindings::keyName(int key) {
  auto within = [key](int first, int count) { return key >= first && key < first + count; };
  if (within(1000, 8)) return sformat("M%d", key - 999);
  if (within(124, 26)) return {char('A' + key - 124)};
  if (within(93, 26)) return {char('A' + key - 93)};
  if (within(76, 10)) return {char('0' + key - 76)};
  if (within(47, 12)) return sformat("F%d", key - 46);

  const std::map<int, std::string> names{{7, "Backspace"},
                                         {8, "Tab"},
                                         {11, "Caps Lock"},
                                         {12, "Shift"},
                                         {13, "Right Shift"},
                                         {14, "Ctrl"},
                                         {15, "Right Ctrl"},
                                         {16, "Alt"},
                                         {17, "Alt Gr"},
                                         {20, "Insert"},
                                         {21, "Home"},
                                         {22, "Page Up"},
                                         {23, "Delete"},
                                         {24, "End"},
                                         {25, "Page Down"},
                                         {26, tr("Left Arrow")},
                                         {27, tr("Right Arrow")},
                                         {28, tr("Up Arrow")},
                                         {29, tr("Down Arrow")},
                                         {31, "Num +"},
                                         {32, "Num -"},
                                         {33, "Num *"},
                                         {34, "Num /"},
                                         {35, "Num Enter"},
                                         {59, tr("Space")},
                                         {67, "'"},
                                         {72, ","},
                                         {73, "-"},
                                         {74, "."},
                                         {75, "/"},
                                         {87, ";"},
                                         {89, "="},
                                         {119, "["},
                                         {120, "\\"},
                                         {121, "]"},
                                         {123, "`"},
                                         {164, "Enter"}};
  const auto named = names.find(key);
  return named != names.end() ? named->second : sformat("#%d", key);
}
