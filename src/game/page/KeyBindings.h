#pragma once

#include <optional>
#include <string>

// What a key does in a match. The first five are the controls, numbered as `Button`.
enum class KeyAction { none, moveLeft, moveRight, jump, highKick, lowKick, superPowers, topPower, middlePower, bottomPower, smileys, chat };

// Which key or mouse button does what; kept in the store.
class KeyBindings {
 public:
  static int get(KeyAction action);            // 0 for none
  static void set(KeyAction action, int key);  // another action that had this key gets this action's former one
  static void reset();
  static KeyAction actionFor(int key);
  static bool canBind(int key);
  static std::string actionName(KeyAction action);
  static std::string keyName(int key);
  static std::optional<int> digitOn(int key);
  static int mouseKey(int button) { return 1000 + button; }
};
