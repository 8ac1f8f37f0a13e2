#include "Input.h"

#include "engine/loop/Ears.h"
#include "engine/loop/RawInput.h"

namespace engine {
namespace {

template <class F>
void listen(Node& n, std::vector<Hearer>& listeners, bool in, F set) {
  auto l = std::make_shared<Listener>(Listener{.node = &n});
  set(*l);
  listeners.push_back(l);
  if (in) Ears::get().enter(l);
}

// What comes in is kept for the next frame.
template <class... Known, class... Told>
void tell(void (Ears::*what)(Known...), Told... told) {
  Ears::get().queue([=] { (Ears::get().*what)(told...); });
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

// ---- edited text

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

// ---- devices

void touchBegan(int id, Vec2 at) { tell(&Ears::touchBegan, id, at); }
void touchMoved(int id, Vec2 at) { tell(&Ears::touchMoved, id, at); }
void touchEnded(int id) { tell(&Ears::touchEnded, id); }
void touchesCancelled() { tell(&Ears::cancelAll); }
void keyChanged(int code, bool down) { tell(&Ears::key, code, down); }
void wheelTurned(float amount, Vec2 at) { tell(&Ears::wheel, amount, at); }
void tilted(float x, float y, float z) { tell(&Ears::tilt, x, y, z); }
void textTyped(std::string_view utf8) { tell(&Ears::text, std::string(utf8)); }

}  // namespace engine
