// Fingers and typed text, as nodes hear them.
#pragma once

#include <functional>
#include <string_view>

#include "Types.h"

namespace engine {

struct Touch {
  int id;
  Vec2 start, at, before;              // on screen
  Vec2 in(const class Node& n) const;  // `at` in the node's space
};

struct TouchHandler {
  std::function<bool(const Touch&)> began{};  // true = claimed: moved and ended follow
  std::function<void(const Touch&)> moved{}, ended{}, cancelled{};
  bool swallow = false;  // a claimed touch reaches nobody behind
  bool first = false;    // goes before others of its level; for a popup's shield only
};

// A text that is being edited. While attached, it alone gets the keys; the back key detaches it.
class TextClient {
 public:
  virtual ~TextClient();  // detaches
  virtual void insert(std::string_view utf8) = 0;
  virtual void backspace() = 0;
  virtual void control(int /*key*/) {}
  virtual void attached() {}
  virtual void detached() {}
};
void attachKeyboard(TextClient* client);  // null = detach
inline bool keyboardOnScreen = true;      // as on a phone, where it covers the lower part of the frame

void onAnyTouch(std::function<void()> fn);  // before all listeners

}  // namespace engine
