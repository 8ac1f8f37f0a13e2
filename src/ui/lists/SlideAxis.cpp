#include "SlideAxis.h"

#include <algorithm>
#include <cmath>

void SlideAxis::grab() {
  held = true;
  pending = 0;
  moved = 0;
}

bool SlideAxis::drag(float d) {
  if (!held) return false;
  const bool wasTap = std::abs(moved) <= feel.slack;
  pending += d;
  moved += feel.mayTremble ? d : std::abs(d);
  return wasTap && std::abs(moved) > feel.slack;
}

void SlideAxis::release() { held = false; }

void SlideAxis::wheel(float notches) {
  if (held) return;
  const float rest = at + pending * feel.travel - notches * .4_h;
  pending = (std::clamp(rest, lo, std::max(lo, hi)) - at) / feel.travel;
}

void SlideAxis::step(float k) {
  const float top = std::max(lo, hi);
  at += held ? engine::spend(pending, .5f, k) : feel.travel * engine::spend(pending, feel.keep, k);
  at = std::clamp(at, lo - feel.over, top + feel.over);
  const float rest = std::clamp(at, lo, top);
  if (held || at == rest) return;
  pending = 0;
  engine::approach(at, rest, feel.spring, k);
  if (std::abs(at - rest) < .01f) at = rest;
}

int wholeNotches(float& turned, float amount) {
  if (turned * amount < 0) turned = 0;  // or the first notch back would do nothing
  float whole = 0;
  turned = std::modf(turned + amount, &whole);
  return int(whole);
}

SlideStrip::SlideStrip(SlideFeel feel, bool alongY) : axis{.feel = feel}, alongY_(alongY) {
  updates(true);
  onTouch({.began = [this](const Touch& touch) { return began(touch); },
           .moved = [this](const Touch& touch) { moved(touch); },
           .ended = [this](const Touch& touch) { ended(touch); },
           .cancelled = [this](const Touch& touch) { ended(touch); }});
  if (alongY) return;  // for the store's tabs, because their page passes the wheel on to them
  hearWheel([this](float notches, Vec2 at) {
    if (!takes || takes(at)) axis.wheel(notches);
  });
}

bool SlideStrip::began(const Touch& touch) {
  if (axis.held) {  // a second finger ends the drag
    axis.release();
    return false;
  }
  if (takes && !takes(touch.at)) return false;
  finger_ = touch.id;
  axis.grab();
  return true;
}

void SlideStrip::moved(const Touch& touch) {
  if (touch.id != finger_) return;
  const Vec2 d = parent()->toLocal(touch.at) - parent()->toLocal(touch.before);
  if (axis.drag(alongY_ ? d.y : d.x)) dropTouches();
}

void SlideStrip::ended(const Touch& touch) {
  if (touch.id == finger_) axis.release();
}

void SlideStrip::update(float dt) {
  axis.step(engine::frames(dt));
  const Vec2 place = alongY_ ? Vec2{pos().x, axis.at} : Vec2{axis.at, pos().y};
  if (place != pos()) pos(place);
}
