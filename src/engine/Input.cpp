#include "Input.h"

#include "engine/loop/InputRouter.h"
#include "engine/loop/RawInput.h"

namespace engine {
namespace {

template <class F>
void listen(Node& n, std::vector<ListenerRef>& listeners, bool in, F set) {
  auto l = std::make_shared<Listener>(Listener{.node = &n});
  set(*l);
  listeners.push_back(l);
  if (in) InputRouter::get().enter(l);
}

// What comes in is kept for the next frame.
template <class... Known, class... Told>
void tell(void (InputRouter::*what)(Known...), Told... told) {
  InputRouter::get().queue([=] { (InputRouter::get().*what)(told...); });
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
  if (in_) InputRouter::get().relevel(*this);
}

int Node::touchLevel() const {
  const Node* n = this;
  while (!n->ownLevel_ && n->parent_) n = n->parent_;
  return n->level_;
}

void Node::dropTouches() { InputRouter::get().cancelBelow(*this); }

Vec2 Touch::in(const Node& n) const { return n.toLocal(at); }

// ---- edited text

TextClient::~TextClient() {
  if (InputRouter::get().client == this) InputRouter::get().client = nullptr;
}

void attachKeyboard(TextClient* client) {
  TextClient* before = std::exchange(InputRouter::get().client, client);
  if (before == client) return;
  if (before) before->detached();
  if (client && InputRouter::get().client == client) client->attached();
}

bool keyboardAttached() { return InputRouter::get().client; }

void onAnyTouch(std::function<void()> fn) { InputRouter::get().onAnyTouch.push_back(std::move(fn)); }

// ---- devices

void touchBegan(int id, Vec2 at) { tell(&InputRouter::touchBegan, id, at); }
void touchMoved(int id, Vec2 at) { tell(&InputRouter::touchMoved, id, at); }
void touchEnded(int id) { tell(&InputRouter::touchEnded, id); }
void touchesCancelled() { tell(&InputRouter::cancelAll); }
void keyChanged(int code, bool down) { tell(&InputRouter::key, code, down); }
void wheelTurned(float amount, Vec2 at) { tell(&InputRouter::wheel, amount, at); }
void tilted(float x, float y, float z) { tell(&InputRouter::tilt, x, y, z); }
void textTyped(std::string_view utf8) { tell(&InputRouter::text, std::string(utf8)); }

}  // namespace engine
