#include "GuidingHand.h"

using namespace engine;

GuidingHand::GuidingHand() : Sprite("popup/fortuneWheel/hand.png") {
  turn(-90);
  anchor({1, .75f});
  opacity(0);
  fitHeight(50_u);
  restingScale_ = scale().x;
}

void GuidingHand::showHandIcon(Vec2 target, Gesture gesture) {
  const bool showing = opacity() == 255;
  stopActions();
  scale(restingScale_);
  if (!showing) pos(target);
  run(sequence(moveTo(target, showing ? 1 : 0, ease::sineOut), fadeTo(255, .2f),
               call([this, target, gesture] { run(forever(gestureAt(target, gesture))); })));
}

void GuidingHand::hideHandIcon() {
  stopActions();
  run(fadeTo(0, .2f));
}

Action GuidingHand::gestureAt(Vec2 p, Gesture gesture) const {
  const Vec2 far = p + Vec2{.2_h, 0};
  const Action scribble =
      sequence(bezierTo(p + Vec2{.1_h, -.2_h}, far, far, 1), bezierTo(p + Vec2{.3_h, -.2_h}, p + Vec2{.4_h, .2_h}, p, 1));
  return sequence(delay(.3f), scaleTo(.8f * restingScale_, .2f), gesture == Scribble ? scribble : delay(0), delay(.05f),
                  scaleTo(restingScale_, .2f), delay(.7f));
}
