#include "KeyBindings.h"

#include <array>
#include <map>

#include "core/Stored.h"
#include "core/Words.h"

namespace {

// Keys with consecutive codes.
struct KeyRow {
  int first;
  int count;
  constexpr bool has(int key) const { return key >= first && key < first + count; }
};
constexpr KeyRow functionKeys{47, 12};
constexpr KeyRow digitKeys{76, 10};
constexpr KeyRow capitalKeys{93, 26};
constexpr KeyRow letterKeys{124, 26};
constexpr int spaceKey = 59;
constexpr int enterKey = 164;

constexpr int letterKey(char letter) { return letterKeys.first + (letter - 'A'); }
constexpr int digitKey(int digit) { return digitKeys.first + digit; }

struct KeyDefault {
  KeyAction action;
  const char* name;
  int key;
};
constexpr std::array<KeyDefault, 11> keyDefaults{{
    {KeyAction::moveLeft, "Move Left", letterKey('A')},
    {KeyAction::moveRight, "Move Right", letterKey('D')},
    {KeyAction::jump, "Jump", spaceKey},
    {KeyAction::highKick, "High Kick", letterKey('W')},
    {KeyAction::lowKick, "Low Kick", letterKey('S')},
    {KeyAction::superPowers, "Super Powers", letterKey('Q')},
    {KeyAction::topPower, "Top Power", digitKey(1)},
    {KeyAction::middlePower, "Middle Power", digitKey(2)},
    {KeyAction::bottomPower, "Bottom Power", digitKey(3)},
    {KeyAction::smileys, "Smileys", letterKey('T')},
    {KeyAction::chat, "Chat", enterKey},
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
    if (get(other.action) == key) binding(other.action).set(oldKey);
  binding(action).set(key);
}

void KeyBindings::reset() {
  StoreTogether together;
  for (const KeyDefault& one : keyDefaults) binding(one.action).set(one.key);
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

std::optional<int> KeyBindings::digitOn(int key) {
  if (!digitKeys.has(key)) return {};
  return key - digitKeys.first;
}

std::string KeyBindings::keyName(int key) {
  const KeyRow mouseKeys{mouseKey(0), 8};
  if (mouseKeys.has(key)) return sformat("M%d", key - mouseKeys.first + 1);
  if (letterKeys.has(key)) return {char('A' + key - letterKeys.first)};
  if (capitalKeys.has(key)) return {char('A' + key - capitalKeys.first)};
  if (digitKeys.has(key)) return to_string(key - digitKeys.first);
  if (functionKeys.has(key)) return sformat("F%d", key - functionKeys.first + 1);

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
                                         {spaceKey, tr("Space")},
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
                                         {enterKey, "Enter"}};
  const auto named = names.find(key);
  return named != names.end() ? named->second : sformat("#%d", key);
}
