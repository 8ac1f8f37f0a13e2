#include "Clip.h"
#include "Node.h"
#include "engine/draw/Flat.h"

namespace engine {

Flat Node::local() const { return {Vec2{cos_, -sin_} * scale_.x, Vec2{sin_, cos_} * scale_.y, pos_}; }

Rect Node::box() const {
  Bounds b;
  b.add(content(), local());
  return b.rect();
}

Rect Node::familyBox() const {
  Bounds b;
  surround(b, Flat{});
  return b.rect();
}

void Node::surround(Bounds& all, const Flat& to) const {
  const Flat here = to * local();
  if (const Clip* clip = asClip()) {
    const Node& shape = clip->shape();
    all.add(shape.content(), here * shape.local());
    return;
  }
  all.add(content(), here);
  for (const Node* c : children_)
    if (c->visible_) c->surround(all, here);
}

Vec2 Node::toScreen(Vec2 local) const {
  for (const Node* n = this; n; n = n->parent_) local = n->local()(local);
  return local;
}

Vec2 Node::toLocal(Vec2 screen) const {
  const Vec2 p = (parent_ ? parent_->toLocal(screen) : screen) - pos_;
  constexpr float farAway = -1e9f;  // a node scaled to nothing is nowhere near a finger
  return {scale_.x == 0 ? farAway : (p.x * cos_ - p.y * sin_) / scale_.x, scale_.y == 0 ? farAway : (p.x * sin_ + p.y * cos_) / scale_.y};
}

const Transform& Node::world() const {
  if (parent_) parent_->world();
  refresh();
  return world_;
}

void Node::refresh() const {
  const uint32_t above = parent_ ? parent_->version_ : 0;
  if (!moved_ && versionAbove_ == above) return;
  moved_ = false;
  versionAbove_ = above;
  ++version_;
  static const Transform screen;
  const Transform& t = parent_ ? parent_->world_ : screen;
  world_.tilted = t.tilted || lean_ != 0 || out_ != 0;
  // The own plane leans about its x axis before it is turned and moved within the parent's.
  const Vec2 leaning = lean_ == 0 ? Vec2{1, 0} : toward(lean_);
  const float rise = leaning.x, near = -leaning.y;
  for (int row = 0; row < 3; ++row) {
    const float* m = t.m[row];
    const float up = m[0] * sin_ + m[1] * cos_;
    float* to = world_.m[row];
    to[0] = (m[0] * cos_ - m[1] * sin_) * scale_.x;
    to[1] = (up * rise + m[2] * near) * scale_.y;
    to[2] = m[2] * rise - up * near;
    to[3] = m[0] * pos_.x + m[1] * pos_.y + m[2] * out_ + m[3];
  }
}

}  // namespace engine
