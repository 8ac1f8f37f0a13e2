#include "Node.h"

#include <algorithm>
#include <cmath>

#include "Clip.h"
#include "engine/loop/InputRouter.h"
#include "engine/loop/Loop.h"

namespace engine {
namespace {

bool finite(float v) { return std::isfinite(v); }
bool finite(Vec2 v) { return finite(v.x) && finite(v.y); }

}  // namespace

Node::Node() = default;

Node::~Node() {
  for (Node* c : children_) {
    c->parent_ = nullptr;
    c->moved_ = true;
    c->release();
  }
  for (auto& l : listeners_) InputRouter::get().forget(*l);
  updates(false);
  stopActions();
}

// ---- the tree

void Node::adopt(Node* n, const Place& p) {
  if (!n) return;
  Ref<Node> held(n);
  if (n->parent_) n->take();
  static uint32_t added = 0;
  ++n->holders_;
  n->parent_ = this;
  n->order_ = ++added;
  n->moved_ = true;
  n->place(p);
  sorted_ = sorted_ && (children_.empty() || children_.back()->z_ <= n->z_);
  children_.push_back(n);
  if (awake_) n->enter();
  if (settled_) n->settle();
}

void Node::place(const Place& p) {  // what it does not name stays as it is
  if (p.at != Vec2{}) pos(p.at);
  if (p.z) z_ = p.z;
  if (p.anchor != corner::own) anchor(p.anchor);
  if (p.width != 0 && p.height != 0) {
    stretch(p.width, p.height);
  } else if (p.width != 0) {
    fitWidth(p.width);
  } else if (p.height != 0) {
    fitHeight(p.height);
  }
  if (p.scale != 1) scale(scale_ * p.scale);
  if (p.hidden) visible(false);
  if (!p.name.empty()) name(p.name);
}

void Node::remove() {
  if (in_ && !parent_) return;  // a page can't be removed: the next one replaces it
  Ref<Node> held(this);
  withdraw();
  cease();
}

void Node::removeChildren() {
  eachChild([](Node& c) { c.remove(); });
}

Ref<Node> Node::take() {
  Ref<Node> held(this);
  if (parent_) withdraw();
  return held;
}

void Node::withdraw() {
  if (in_) leave();
  if (in_) exit();
  if (parent_) unlink();
}

void Node::unlink() {
  std::erase(parent_->children_, this);
  parent_ = nullptr;
  moved_ = true;
  release();
}

template <class F>
void Node::eachChild(F f) {
  if (children_.empty()) return;
  std::vector<Ref<Node>> now;
  now.reserve(children_.size());
  for (Node* c : children()) now.emplace_back(c);
  for (auto& c : now)
    if (c->parent_ == this) f(*c);
}

const std::vector<Node*>& Node::children() const {
  if (!sorted_) {
    std::sort(children_.begin(), children_.end(), [](Node* a, Node* b) { return a->z_ != b->z_ ? a->z_ < b->z_ : a->order_ < b->order_; });
    sorted_ = true;
  }
  return children_;
}

Node* Node::child(int tag) const {
  auto it = std::find_if(children_.begin(), children_.end(), [&](Node* c) { return c->tag_ == tag; });
  return it == children_.end() ? nullptr : *it;
}

Node* Node::child(std::string_view name) const {
  auto it = std::find_if(children_.begin(), children_.end(), [&](Node* c) { return c->name_ == name; });
  return it == children_.end() ? nullptr : *it;
}

// ---- coming and going: a node before its children

void Node::enter() {
  if (in_) return;
  in_ = awake_ = true;
  if (!Alive::Token(alive)) alive.restart();  // it has ended if the node comes from a page that was being left
  for (size_t i = 0; i < listeners_.size(); ++i) InputRouter::get().enter(listeners_[i]);
  if (!in_) return;
  onEnter();
  eachChild([this](Node& c) {
    if (awake_) c.enter();
  });
}

void Node::settle() {
  if (settled_ || !in_) return;
  settled_ = true;
  onEntered();
  eachChild([this](Node& c) {
    if (settled_) c.settle();
  });
}

void Node::leave() {
  if (std::exchange(leaving_, true)) return;
  settled_ = awake_ = false;
  onLeaving();
  eachChild([](Node& c) {
    if (c.in_) c.leave();
  });
}

void Node::exit() {
  in_ = leaving_ = settled_ = awake_ = false;
  for (auto& l : listeners_) InputRouter::get().exit(*l);
  onExit();
  eachChild([](Node& c) {
    if (c.in_) c.exit();
  });
}

void Node::freeze() {
  awake_ = settled_ = false;
  alive.end();
  for (Node* c : children_) c->freeze();
}

void Node::cease() {
  alive.restart();
  stopActions();
  for (auto& l : listeners_) InputRouter::get().letGo(*l);
  for (Node* c : children_) c->cease();
}

// ---- place and looks

void Node::pos(Vec2 p) {
  if (p == pos_ || !finite(p)) return;
  pos_ = p;
  moved_ = true;
}

void Node::z(int z) {
  if (z == z_) return;
  z_ = z;
  if (parent_) parent_->sorted_ = false;
}

void Node::scale(Vec2 k) {
  if (k == scale_ || !finite(k)) return;
  scale_ = k;
  moved_ = true;
}

void Node::turn(float deg) {
  if (deg == turn_ || !finite(deg)) return;
  turn_ = deg;
  const Vec2 x = toward(deg);
  cos_ = x.x;
  sin_ = -x.y;
  moved_ = true;
}

void Node::anchor(Vec2 a) {
  if (finite(a)) anchor_ = a;
}

void Node::size(Vec2 s) {
  if (finite(s)) size_ = s;
}

void Node::leanBack(float deg) {
  if (!finite(deg)) return;
  lean_ = deg;
  moved_ = true;
}

void Node::standOut(float d) {
  if (!finite(d)) return;
  out_ = d;
  moved_ = true;
}

void Node::opacity(int o) { opacity_ = uint8_t(std::clamp(o, 0, 255)); }
void Node::tint(Color c) { tint_ = c; }
void Node::visible(bool v) { visible_ = v; }

bool Node::shown() const {
  const Node* n = this;
  while (n && n->visible_) n = n->parent_;
  return !n;
}

void Node::fitHeight(float h) {
  if (size_.y > 0) scale(h / size_.y);
}

void Node::fitWidth(float w) {
  if (size_.x > 0) scale(w / size_.x);
}

void Node::stretch(float w, float h) {
  if (size_.x > 0 && size_.y > 0) scale({w / size_.x, h / size_.y});
}

void Node::updates(bool on) { Loop::get().update(*this, on); }

const Clip* Node::asClip() const {
  if (kind_ == Kind::Unknown) kind_ = dynamic_cast<const Clip*>(this) ? Kind::Clip : Kind::Plain;
  return kind_ == Kind::Clip ? static_cast<const Clip*>(this) : nullptr;
}

}  // namespace engine
