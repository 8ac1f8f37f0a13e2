#include "ButtonImage.h"

#include <algorithm>

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/Clock.h"

namespace {

// False within .1 s of the last press, so that two fingers, or a nervous one, don't set off two things.
bool canPressButton() {
  static double lastPressTime = -1;
  if (engine::seconds() - lastPressTime <= .1) return false;
  lastPressTime = engine::seconds();
  return true;
}

}  // namespace

ButtonImage::ButtonImage() {
  anchor(engine::corner::center);
  holder = add<Node>();
  image = holder->add<Sprite>();
  onTouch({.began = [this](const Touch& t) { return began(t); },
           .moved = [this](const Touch& t) { moved(t); },
           .ended = [this](const Touch& t) { ended(t); },
           .cancelled = [this](const Touch&) { cancelTouch(); }});
}

ButtonImage::ButtonImage(Art picture) : ButtonImage() { init(std::move(picture)); }

ButtonImage* ButtonImage::init(Art rest) {
  restRect_ = pressedRect_ = rest.region;
  image->picture(std::move(rest));
  pictureChanged();
  return this;
}

ButtonImage* ButtonImage::init(std::string file, Rect rest, Rect pressedR) {
  init(Art(std::move(file), rest));
  pressedRect_ = pressedR;
  return this;
}

void ButtonImage::setTexture(Art art) {
  image->picture(std::move(art));
  pictureChanged();
}

void ButtonImage::setTextureRect(Rect region) {
  pressedRect_ = region;
  image->region(region);
}

void ButtonImage::pictureChanged() {
  const Rect surface = image->box();
  size({surface.w, surface.h});
  if (surface.w > 0 && surface.h > 0) anchor({-surface.x / surface.w, -surface.y / surface.h});
}

void ButtonImage::fitWH(float w, float h) {
  image->stretch(w, h);
  pictureChanged();
}

void ButtonImage::fitW(float w) {
  image->fitWidth(w);
  pictureChanged();
}

void ButtonImage::fitH(float h) {
  image->fitHeight(h);
  pictureChanged();
}

void ButtonImage::width(float w) { fitWH(w, image->box().h); }

void ButtonImage::height(float h) { fitWH(image->box().w, h); }

void ButtonImage::pictureAnchor(Vec2 a) {
  image->anchor(a);
  pictureChanged();
}

void ButtonImage::setPriority(int priority) {
  if (!disabled) touchLevel(priority);
}

void ButtonImage::disable() {
  cancelTouch();
  disabled = true;
}

void ButtonImage::setOpacity(int value) {
  opacity_ = value;
  image->opacity(value);
}

bool ButtonImage::covers(Vec2 own) const {
  if (image->box().contains(own)) return true;
  if (!extraHitNode) return false;
  Rect words = extraHitNode->box();  // grown, so that a tap that slips a little still counts
  words.y -= words.h / 2;
  words.h *= 2;
  return words.contains(own);
}

bool ButtonImage::began(const Touch& touch) {
  if (disabled || delegate()->pageSwitching) return false;
  if (pressed) cancelTouch();
  touchPoint = touch.in(*this);
  if (filter_ && !std::function(filter_)(this)) return false;
  if (!image->box().contains(touchPoint) && !(extraHitNode && extraHitNode->box().contains(touchPoint))) return false;
  if (!canPressButton()) return false;
  activeTouch_ = touch.id;
  pressed = true;
  holdTime_ = 0;
  image->region(pressedRect_);
  updates(true);
  if (image->visible() && soundOn) sound("but3.wav");
  engine::fire(hovered_, this);
  engine::fire(pressed_, this);
  return true;
}

void ButtonImage::moved(const Touch& touch) {
  if (!pressed || touch.id != activeTouch_) return;
  if (cancelOnDrag && distance(touch.at, touch.start) > .02_h) return cancelTouch();
  image->region(covers(touch.in(*this)) ? pressedRect_ : restRect_);
}

void ButtonImage::ended(const Touch& touch) {
  if (!pressed || touch.id != activeTouch_) return;
  const bool tap = covers(touch.in(*this));
  auto tapped = tapped_;
  cancelTouch();
  if (!tap) return;
  if (soundOn && !noTapSound) sound("but2.wav");
  engine::fire(tapped, this);
}

void ButtonImage::cancelTouch() {
  if (!pressed) return;
  pressed = false;
  activeTouch_ = -1;
  image->region(restRect_);
  engine::fire(released_, this);
}

void ButtonImage::update(float dt) {
  if (delegate()->pageSwitching) return holder->scale(1);
  dt = std::min(dt, .03333f);
  const float target = pressed ? pressScale * 1.125f : 1;
  const float scale = holder->scale().x;
  const bool settled = noPressScale || std::abs(target - scale) < .001f;
  if (!noPressScale) holder->scale(settled ? target : scale + (target - scale) * 30 * dt);
  if (!pressed) {
    if (settled) updates(false);
    return;
  }
  if (!held_) return;
  holdTime_ += dt;
  if (holdTime_ > .5f) {
    auto held = held_;
    cancelTouch();
    engine::fire(held, this);
  }
}
