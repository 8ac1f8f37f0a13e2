#include "Input.h"

#include <algorithm>

#include "Ears.h"
#include "RawInput.h"

namespace engine {
namespace {

enum Key { Back = 6, Backspace = 7, NumEnter = 35, Enter = 164 };

template <class F>
void listen(Node& n, std::vector<Hearer>& listeners, bool in, F set) {
  auto l = std::make_shared<Listener>(Listener{.node = &n});
  set(*l);
  listeners.push_back(l);
  if (in) Ears::get().enter(l);
}

}  // namespace

// ---- nodes that listen

void Node::onTouch(TouchHandler h) {
  listen(*this, listeners_, in_, [&](Listener& l) { l.touch = std::move(h); });
}
void Node::hearKeys(std::function<void(int, bool)> fn) {
  listen(*this, listeners_, in_, [&](Listener& l) { l.keys = std::move(fn); });
}
void Node::hearWheel(std::function<void(float, Vec2)> fn) {
  listen(*this, listeners_, in_, [&](Listener& l) { l.wheel = std::move(fn); });
}
void Node::hearTilt(std::function<void(float, float, float)> fn) {
  listen(*this, listeners_, in_, [&](Listener& l) { l.tilt = std::move(fn); });
}

void Node::touchLevel(int level) {
  level_ = level;
  ownLevel_ = true;
  if (in_) Ears::get().relevel(*this);
}

int Node::touchLevel() const {
  const Node* n = this;
  while (!n->ownLevel_ && n->parent_) n = n->parent_;
  return n->level_;
}

void Node::dropTouches() { Ears::get().cancelBelow(*this); }

Vec2 Touch::in(const Node& n) const { return n.toLocal(at); }

// ---- keys, wheel, tilt, text

void Ears::key(int code, bool down) {
  if (!down) {
    std::vector<Hearer> pressed;
    std::erase_if(heldKeys_, [&](const HeldKey& k) { return k.code == code && (pressed.push_back(k.who), true); });
    for (auto& l : pressed)
      if (l->node) l->keys(code, false);
    return;
  }
  if (deaf) return;
  if (client && code != Back) {
    if (code == Backspace) {
      client->backspace();
    } else if (code == Enter || code == NumEnter) {
      client->insert("\n");
    } else {
      client->control(code);
    }
    return;
  }
  if (std::any_of(heldKeys_.begin(), heldKeys_.end(), [&](const HeldKey& k) { return k.code == code; })) return;  // it repeats
  for (auto& l : inOrder()) {
    if (!l->keys || !l->hears()) continue;
    heldKeys_.push_back({code, l});
    l->keys(code, true);
  }
}

void Ears::wheel(float amount, Vec2 at) {
  if (deaf) return;
  for (auto& l : inOrder())
    if (l->wheel && l->hears()) l->wheel(amount, at);
}

void Ears::tilt(float x, float y, float z) {
  if (deaf) return;
  for (auto& l : inOrder())
    if (l->tilt && l->hears()) l->tilt(x, y, z);
}

void Ears::text(const std::string& utf8) {
  if (client && !deaf) client->insert(utf8);
}

TextClient::~TextClient() {
  if (Ears::get().client == this) Ears::get().client = nullptr;
}

void attachKeyboard(TextClient* client) {
  TextClient* before = std::exchange(Ears::get().client, client);
  if (before == client) return;
  if (before) before->detached();
  if (client && Ears::get().client == client) client->attached();
}

bool keyboardAttached() { return Ears::get().client; }

void onAnyTouch(std::function<void()> fn) { Ears::get().onAnyTouch.push_back(std::move(fn)); }

// ---- what comes in, kept for the next frame

void touchBegan(int id, Vec2 at) {
  Ears::get().queue([=] { Ears::get().touchBegan(id, at); });
}
void touchMoved(int id, Vec2 at) {
  Ears::get().queue([=] { Ears::get().touchMoved(id, at); });
}
void touchEnded(int id) {
  Ears::get().queue([=] { Ears::get().touchEnded(id); });
}
void touchesCancelled() {
  Ears::get().queue([] { Ears::get().cancelAll(); });
}
void keyChanged(int code, bool down) {
  Ears::get().queue([=] { Ears::get().key(code, down); });
}
void wheelTurned(float amount, Vec2 at) {
  Ears::get().queue([=] { Ears::get().wheel(amount, at); });
}
void tilted(float x, float y, float z) {
  Ears::get().queue([=] { Ears::get().tilt(x, y, z); });
}
void textTyped(std::string_view utf8) {
  Ears::get().queue([text = std::string(utf8)] { Ears::get().text(text); });
}

}  // namespace engine
