#include "ParallaxBackground.h"

#include <algorithm>

#include "Make.h"
#include "core/Delegate.h"
#include "core/Page.h"

namespace {

Vec2 lastPosition, neutralTilt;  // kept between the title and the register page, which share a picture

bool nextToRegister() { return delegate()->pageState == pages::Register || delegate()->previousPageState == pages::Register; }

// How far the keyboard has lifted the page. The background doesn't go along, because that would leave a gap below it.
Vec2 lift() { return Page::current() ? Page::current()->root()->pos() - engine::frame() / 2 : Vec2{}; }

}  // namespace

ParallaxBackground* ParallaxBackground::setup(const std::string& file) {
  auto* picture = add<Sprite>(file);
  cover(picture);
  picture->scale(picture->scale() * 1.05f);
  limit_ = Vec2{picture->box().w, picture->box().h} / 2 - engine::frame() / 2;
  background = picture;
  if (nextToRegister() && delegate()->pageState <= pages::Register)
    place_ = lastPosition;
  else
    neutralTilt = {};
  finalizeSetup();
  return this;
}

ParallaxBackground* ParallaxBackground::setup() {
  free_ = true;
  background = add<Node>();
  finalizeSetup();
  return this;
}

void ParallaxBackground::finalizeSetup() {
  hearTilt([this](float x, float y, float) { tilted({x, y}); });
  updates(true);
  update(0);
}

void ParallaxBackground::tilted(Vec2 tilt) {
  if (calibrate_ && !nextToRegister()) {
    neutralTilt = tilt;
    calibrate_ = false;
  }
  const int page = delegate()->pageState;
  const float reach = page == pages::Splash || page == pages::Register ? .1_h : .075_h;
  target_ = (neutralTilt - tilt) * reach;
}

void ParallaxBackground::update(float dt) {
  const float k = engine::frames(dt);
  engine::approach(place_.x, target_.x, .8f, k);
  engine::approach(place_.y, target_.y, .8f, k);
  if (!free_) place_ = {std::clamp(place_.x, -limit_.x, limit_.x), std::clamp(place_.y, -limit_.y, limit_.y)};
  background->pos(free_ ? place_ : place_ - lift());
  if (nearLayer) nearLayer->pos(place_ * .666f);
  if (farLayer) farLayer->pos(place_ * .333f);
  lastPosition = place_;
}
