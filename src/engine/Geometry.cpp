#include "Clip.h"
#include "Flat.h"
#include "Node.h"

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
  const Flat l = local();
  world_.tilted = t.tilted || lean_ != 0 || out_ != 0;
  if (!world_.tilted) {
    for (int row = 0; row < 2; ++row) {
      const float* m = t.m[row];
      world_.m[row][0] = m[0] * l.x.x + m[1] * l.x.y;
      world_.m[row][1] = m[0] * l.y.x + m[1] * l.y.y;
      world_.m[row][3] = m[0] * l.at.x + m[1] * l.at.y + m[3];
    }
    world_.m[0][2] = world_.m[1][2] = world_.m[2][0] = world_.m[2][1] = world_.m[2][3] = 0;
    return;
  }
  // The own plane is turned about its x axis before it is turned and moved within the parent's.
  const float c = std::cos(lean_ / 57.29577951f), s = std::sin(lean_ / 57.29577951f);
  const Vec2 up{sin_, cos_};
  for (int row = 0; row < 3; ++row) {
    const float* m = t.m[row];
    const float rise = m[0] * up.x + m[1] * up.y;
    world_.m[row][0] = m[0] * l.x.x + m[1] * l.x.y;
    world_.m[row][1] = (rise * c + m[2] * s) * scale_.y;
    world_.m[row][2] = m[2] * c - rise * s;
    world_.m[row][3] = m[0] * l.at.x + m[1] * l.at.y + m[2] * out_ + m[3];
  }
}

}  // namespace engine
