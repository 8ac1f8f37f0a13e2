#include "InputRouter.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Clip.h"
#include "engine/Keys.h"

namespace engine {
namespace {

bool isBelow(const Node* n, const Node& top) {
  while (n && n != &top) n = n->parent();
  return n;
}

}  // namespace

InputRouter& InputRouter::get() {
  static auto* router = new InputRouter;  // nodes may outlive everything else
  return *router;
}

// ---- who hears, in which order

void InputRouter::enter(ListenerRef l) {
  l->in = true;
  rank(*l);
  if (!std::exchange(l->listed, true)) list_.push_back(l);
  if (!l->touch.first) return;
  shield_ = l;
  cancel([&](const Claim& c) { return ahead(*l, *c.who); });
}

void InputRouter::rank(Listener& l) {
  l.level = l.node->touchLevel();
  ++lastRank_;
  l.rank = l.touch.first ? -lastRank_ : lastRank_;
  sorted_ = false;
}

void InputRouter::relevel(Node& n) {
  for (auto& l : n.listeners_)
    if (l->in) rank(*l);
  for (Node* c : n.children())
    if (!c->ownLevel_) relevel(*c);
}

void InputRouter::forget(Listener& l) {
  l.node = nullptr;
  l.in = false;
  gone_ = true;
}

std::vector<ListenerRef> InputRouter::inOrder() {
  if (!std::exchange(sorted_, true))
    std::sort(list_.begin(), list_.end(), [](const ListenerRef& a, const ListenerRef& b) { return ahead(*a, *b); });
  return list_;
}

void InputRouter::tidy() {
  if (!std::exchange(gone_, false)) return;
  shield_ = nullptr;
  std::erase_if(list_, [](const ListenerRef& l) { return !l->node; });
  std::erase_if(claims_, [](const Claim& c) { return !c.who->node; });
  std::erase_if(heldKeys_, [](const HeldKey& k) { return !k.who->node; });
}

// ---- fingers

void InputRouter::handle(float dt) {
  constexpr float longestFrame = .1f;  // a longer one has built a screen that the player has not seen yet
  if (!blocked) last_.age += std::min(dt, longestFrame);
  cancel([](const Claim& c) { return !c.who->hears() || !c.who->node->shown(); });
  for (auto& event : std::exchange(events_, {})) event();
}

bool InputRouter::reachable(const Node& node, Vec2 at) {
  if (!node.shown()) return false;
  for (const Node* n = node.parent(); n; n = n->parent())
    if (const Clip* clip = n->asClip(); clip && !clip->reaches(at)) return false;
  return true;
}

Node* InputRouter::screen() const {
  const Listener* front = nullptr;
  for (auto& l : list_)
    if (l->touch.first && l->hears() && l->node->shown() && (!front || ahead(*l, *front))) front = l.get();
  return front ? front->node : page();
}

bool InputRouter::isSecondHalf(int finger, Vec2 at) const {
  const bool quick = last_.age < .3f, near = (at - last_.at).length() < .03f * frame().y;
  return finger == last_.finger && quick && near && last_.screen.get() != screen();
}

void InputRouter::touchBegan(int id, Vec2 at) {
  cancel([&](const Claim& c) { return c.finger == id; });
  fingers_.erase(id);
  if (blocked) return;
  for (auto& fn : std::vector(onAnyTouch)) fn();
  if (isSecondHalf(id, at)) return;
  const Press press{id, at, screen()};
  fingers_[id] = {id, at, at, at};
  shield_ = nullptr;
  for (auto& l : inOrder()) {
    if (!fingers_.count(id) || (shield_ && shield_->hears() && ahead(*shield_, *l))) break;  // cancelled meanwhile
    if (!l->touch.began || !l->hears() || !reachable(*l->node, at)) continue;
    if (!offer(id, l)) continue;
    if (!l->touch.first) last_ = press;
    if (l->touch.swallow) break;
  }
}

// Enters the claim before it calls the handler, so that whatever the handler does can already cancel it.
bool InputRouter::offer(int finger, const ListenerRef& l) {
  claims_.push_back({finger, l, false});
  const Touch touch = fingers_[finger];
  const bool yes = l->touch.began(touch);
  auto mine = std::find_if(claims_.begin(), claims_.end(), [&](const Claim& c) { return c.who == l && c.finger == finger; });
  if (mine == claims_.end()) {
    if (yes && l->hears()) cancelled(touch, *l);
  } else if (yes) {
    mine->sure = true;
  } else {
    claims_.erase(mine);
  }
  return yes;
}

bool InputRouter::holds(int finger, const Listener& l) const {
  return std::any_of(claims_.begin(), claims_.end(), [&](const Claim& c) { return c.who.get() == &l && c.finger == finger; });
}

void InputRouter::touchMoved(int id, Vec2 at) {
  auto it = fingers_.find(id);
  if (it == fingers_.end() || it->second.at == at) return;
  Touch& touch = it->second;
  touch.before = std::exchange(touch.at, at);
  const Touch now = touch;
  for (auto& c : std::vector(claims_))
    if (c.finger == id && c.who->touch.moved && c.who->hears() && holds(id, *c.who)) c.who->touch.moved(now);
}

void InputRouter::touchEnded(int id) {
  auto it = fingers_.find(id);
  if (it == fingers_.end()) return;
  const Touch touch = it->second;
  for (;;) {
    auto c = std::find_if(claims_.begin(), claims_.end(), [&](const Claim& c) { return c.finger == id; });
    if (c == claims_.end()) break;
    const ListenerRef who = c->who;
    claims_.erase(c);
    if (!who->hears() || !who->node->shown()) {
      cancelled(touch, *who);
    } else if (who->touch.ended) {
      who->touch.ended(touch);
    }
  }
  fingers_.erase(id);
}

template <class P>
void InputRouter::cancel(P which) {  // one at a time: each may change the rest
  for (;;) {
    auto c = std::find_if(claims_.begin(), claims_.end(), which);
    if (c == claims_.end()) return;
    const Claim claim = *c;
    claims_.erase(c);
    if (claim.sure) cancelled(Touch(fingers_[claim.finger]), *claim.who);
  }
}

void InputRouter::cancelled(const Touch& touch, const Listener& who) {
  const auto& tell = who.touch.cancelled ? who.touch.cancelled : who.touch.ended;
  if (who.node && tell) tell(touch);
}

void InputRouter::cancelBelow(const Node& n) {
  cancel([&](const Claim& c) { return c.who->node != &n && isBelow(c.who->node, n); });
}

void InputRouter::cancelAll() {
  cancel([](const Claim&) { return true; });
  fingers_.clear();
  heldLineEnd_ = 0;
  while (!heldKeys_.empty()) key(heldKeys_.front().code, false);
}

void InputRouter::letGo(Listener& l) {
  std::erase_if(claims_, [&](const Claim& c) { return c.who.get() == &l; });
  std::erase_if(heldKeys_, [&](const HeldKey& k) { return k.who.get() == &l; });
}

// ---- keys, wheel, tilt, text

void InputRouter::key(int code, bool down) {
  // Unlike a letter, a line is ended once, however long the key is held.
  const bool endsLine = code == keycode::enter || code == keycode::keypadEnter || code == keycode::back;
  if (endsLine && down && std::exchange(heldLineEnd_, code) == code) return;
  if (!down) {
    if (heldLineEnd_ == code) heldLineEnd_ = 0;
    std::vector<ListenerRef> pressed;
    for (const HeldKey& k : heldKeys_)
      if (k.code == code) pressed.push_back(k.who);
    std::erase_if(heldKeys_, [code](const HeldKey& k) { return k.code == code; });
    for (auto& l : pressed)
      if (l->node) l->keys(code, false);
    return;
  }
  if (blocked) return;
  // A phone's keyboard takes that key for itself.
  if (client && code == keycode::back && !keyboardOnScreen) return attachKeyboard(nullptr);
  if (client && code != keycode::back) {
    if (code == keycode::backspace) {
      client->backspace();
    } else if (code == keycode::enter || code == keycode::keypadEnter) {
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

void InputRouter::wheel(float amount, Vec2 at) {
  if (blocked) return;
  for (auto& l : inOrder()) {
    if (!l->hears() || !reachable(*l->node, at)) continue;
    if (l->touch.first) return;  // what lies behind a popup stays still
    if (l->wheel) l->wheel(amount, at);
  }
}

void InputRouter::tilt(float x, float y, float z) {
  if (blocked) return;
  for (auto& l : inOrder())
    if (l->tilt && l->hears()) l->tilt(x, y, z);
}

void InputRouter::text(const std::string& utf8) {
  if (client && !blocked) client->insert(utf8);
}

}  // namespace engine
