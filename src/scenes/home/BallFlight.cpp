#include "BallFlight.h"

#include <numbers>

namespace {
constexpr float rollingKeep = .96525f;  // share of the sideways speed that is left after a step
}

bool BallFlight::step(float k) {
  const Vec2 before = at;
  const auto cameFast = [](float gap) { return std::abs(gap) > .002_h; };
  bool heard = false;
  speed.x *= std::pow(rollingKeep, k);
  if (at.y > .01f) speed.y -= .25f * k;
  at += speed * (k * .005_h);
  spin += k * 360 * speed.x * .005f / (.17f * std::numbers::pi_v<float>);

  if (at.y < 0) {
    at.y = 0;
    speed.y *= -.6f;
    if (speed.y < 1.5f) speed.y = 0;
    heard = cameFast(before.y);
  }
  if (!live) return heard;

  const float wall = .5_w - .08_h;
  const float ceiling = .47_h;
  if (std::abs(at.x) > wall) {
    at.x = std::copysign(wall, at.x);
    speed.x = -speed.x;
    return heard || cameFast(before.x - at.x);
  }
  if (at.y > ceiling) {
    at.y = ceiling;
    speed.y *= -.75f;
    return heard || cameFast(before.y - ceiling);
  }
  return heard;
}

void BallFlight::rollTo(float x) { speed.x = (x - at.x) / .005_h * (1 - rollingKeep) / rollingKeep; }

bool BallFlight::kick(Vec2 from) {
  if (distance(from, at) >= .185_h) return false;
  live = true;
  speed = 6 * engine::toward(engine::heading(at - from));
  return true;
}

void BallFlight::tilt(float x) {
  constexpr float deadZone = .5f;
  if (live && std::abs(x) > deadZone) speed.x += (x - std::copysign(deadZone, x)) * .25_h / 768;
}
