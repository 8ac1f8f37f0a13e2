#include "WheelThrow.h"

#include <cmath>

#include "engine/Clock.h"

using namespace engine;

WheelThrow::WheelThrow(FortuneWheel& wheel, Fn thrown) : wheel_(wheel), thrown_(std::move(thrown)) {
  handHolder_ = add<Node>({.at = {0, .1_h}});
  hand_ = handHolder_->add<Sprite>("popup/fortuneWheel/hand.png");
  createHandAnimation();
  after(alive, .1f, [this] {
    if (!spinStarted_ && !dragging_) wheel_.motion.spinSpeed = -.25f;
  });
  const auto ended = [this](const Touch& touch) {
    drag(touch);
    release(sampler_.speed());
  };
  onTouch({.began = [this](const Touch& touch) { return grab(touch); },
           .moved = [this](const Touch& touch) { drag(touch); },
           .ended = ended,
           .cancelled = [this](const Touch&) { release(0); }});
}

void WheelThrow::step(float dt) {
  const float k = frames(dt);
  clock_ += dt;
  approach(tilt_, FortuneWheel::fullTilt, .8f, k);
  wheel_.setCustomRotation(tilt_);
  if (!dragging_) return wheel_.motion.coast(k);
  sampler_.rest(clock_);
  wheel_.motion.turnBy(spend(pendingRotation_, .5f, k), k);
  wheel_.motion.spinSpeed = 0;
}

Vec2 WheelThrow::fromHub(const Touch& touch) const { return touch.at - wheel_.toScreen({}); }

bool WheelThrow::grab(const Touch& touch) {
  if (spinStarted_ || dragging_ || touch.in(*this).length() >= .55_h) return false;
  handHolder_->stopActions();
  hand_->stopActions();
  hand_->run(fadeTo(0, .2f));
  dragging_ = true;
  pendingRotation_ = 0;
  sampler_.begin(fromHub(touch), clock_);
  return true;
}

void WheelThrow::drag(const Touch& touch) { pendingRotation_ -= sampler_.moveTo(fromHub(touch), clock_); }

void WheelThrow::release(float speed) {
  dragging_ = false;
  wheel_.motion.spinSpeed = speed;
  if (std::abs(speed) <= ThrowSampler::weakestThrow) return createHandAnimation();
  spinStarted_ = true;
  wheel_.motion.startSpinning(speed);
  wheel_.startedSpinning();
  fire(thrown_);
}

void WheelThrow::createHandAnimation() {
  hand_->stopActions();
  hand_->fitHeight(90_u);
  hand_->pos({std::min(.4_w, .7_h) - 45_u, -.15_h});
  const auto rest = [this, full = hand_->scale()] {
    handHolder_->stopActions();
    handHolder_->turn(0);
    hand_->turn(-90);
    hand_->opacity(0);
    hand_->scale(full);
  };
  rest();
  const Curve even = ease::inOut(1.8f);
  const Action swipe = sequence(fadeTo(255, .2f), delay(.3f), scaleBy(.9f, .2f), delay(.15f),
                                call([this, even] { handHolder_->run(turnTo(40, .7f, even)); }), turnTo(-120, .7f, even),  //
                                delay(.3f), fadeTo(0, .2f), call(rest), delay(.9f));
  hand_->run(forever(sequence(delay(5), repeat(3, swipe))));
}
