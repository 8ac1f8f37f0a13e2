#include "WheelMotion.h"

#include <algorithm>
#include <cmath>

#include "engine/Life.h"
#include "engine/Random.h"

namespace {

constexpr float sectionAngle = 30;
constexpr float coasting = .99f;  // the part of its speed that is left after a frame
constexpr float braking = .985f;

float wrapped(float angle, float period) { return angle - period * std::floor(angle / period); }

}  // namespace

void WheelMotion::startSpinning(float speed) {
  spinSpeed = speed;
  growing_ = speed < 0;
  phase_ = Phase::Waiting;
}

// Raises the speed until the wheel would stop in the section, and then a little more, because the pegs slow it down.
void WheelMotion::changeSpeedForDesiredOutcome(int section) {
  targetSection_ = std::clamp(section, 0, sections - 1);
  while (!isOnTargetRotationForStop(getFinalRotationForSpeed(spinSpeed))) spinSpeed += growing_ ? -.025f : .025f;
  spinSpeed *= 1.01f + .015f * float(engine::roll(101)) / 100;
  phase_ = Phase::Aimed;
}

float WheelMotion::getFinalRotationForSpeed(float speed) const {
  return std::floor(wrapped(rotation - speed * coasting / (1 - coasting), 360));
}

// Whether the pointer would be past the middle of the target section.
bool WheelMotion::isOnTargetRotationForStop(float at) const {
  const float low = (growing_ ? 105 : 90) - sectionAngle * float(targetSection_);
  const float into = wrapped(at - low, 360);
  return into > 0 && into < sectionAngle / 2;
}

int WheelMotion::sectionAtPointer() const { return int(wrapped(120 - rotation, 360) / sectionAngle) % sections; }

bool WheelMotion::hasStopped() const { return phase_ >= Phase::Aimed && std::abs(spinSpeed) < .05f && pegSide_ == 0; }

void WheelMotion::coast(float k) {
  for (; k > 0; --k) coastOneFrame(std::min(k, 1.f));  // a long frame must not leap over a peg
}

void WheelMotion::coastOneFrame(float k) {
  if (phase_ == Phase::Waiting) return turnBy(-spinSpeed * k, k);
  const float keep = phase_ == Phase::OnTarget ? braking : coasting;
  const float kept = std::pow(keep, k);
  const float delta = -spinSpeed * keep * (1 - kept) / (1 - keep);
  spinSpeed *= kept;
  turnBy(delta, k);
}

void WheelMotion::turnBy(float delta, float k) {
  const float before = rotation;
  rotation += delta;
  if (pointerActive) tick(before, k);
  rotation = wrapped(rotation, 360);
  if (phase_ == Phase::Loose && delta != 0) growing_ = delta > 0;
  if (phase_ == Phase::Aimed && std::abs(spinSpeed) < .75f && isOnTargetRotationForStop(rotation)) phase_ = Phase::OnTarget;
  if (pointerActive) movePointer(k);
}

void WheelMotion::tick(float before, float k) {
  const auto peg = [this](float at) { return std::floor((at - (growing_ ? 8.5f : -8.5f)) / sectionAngle); };
  tickCooldown_ = std::max(0.f, tickCooldown_ - k);
  if (peg(before) == peg(rotation) || tickCooldown_ > 0) return;
  tickCooldown_ = 5;
  engine::fire(ticked);
}

// A peg touches the pointer from 6 degrees before it to 8.5 degrees behind it.
void WheelMotion::movePointer(float k) {
  const int comingSide = growing_ ? -1 : 1;
  const int side = pegSide_ != 0 ? pegSide_ : comingSide;
  const float pressed = wrapped(6 - float(side) * rotation, sectionAngle);
  const float deflection = float(side) * std::min(5.7f * pressed, 62.f);
  if (pressed >= 14.5f || std::abs(pointerAngle - deflection) > 60) {
    pegSide_ = 0;
    pointerAngle *= std::pow(.6f, k);
    return;
  }
  pegSide_ = side;
  pointerAngle = deflection;
  if (phase_ == Phase::Loose || phase_ == Phase::OnTarget) spinSpeed -= pointerAngle * .0003f * k;
}
