#include "BonusMatchParallax.h"

#include <algorithm>

namespace {
constexpr float stripesApart = 10;
}

BonusMatchParallax::BonusMatchParallax() {
  for (size_t i = 0; i < stripes_.size(); ++i) {
    stripes_[i] = {add<Sprite>({.anchor = engine::corner::top}, "empty.png"), float(i) * stripesApart};
    stripes_[i].sprite->tint({0, 0, 0});
  }
  step(0);
  updates(true);
}

void BonusMatchParallax::step(float dt) {
  for (Stripe& stripe : stripes_) stripe.depth -= .4f * engine::frames(dt);
  if (stripes_[0].depth < 0) {
    stripes_[0].depth += stripesApart * float(stripes_.size());
    std::rotate(stripes_.begin(), stripes_.begin() + 1, stripes_.end());
  }
  float y = .325_h;
  for (auto [sprite, depth] : stripes_) {
    const float height = depth * .0015_h;
    sprite->stretch(1_w, height);
    sprite->pos({0, y});
    sprite->opacity(int((.5_h - y) * 120 / 1_h));
    y -= height + depth * .0002_h;
  }
}
