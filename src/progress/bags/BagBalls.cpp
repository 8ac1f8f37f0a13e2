// After a won match the bag looks in at the corner of the page, and a ball flies into it.
#include <algorithm>

#include "Api.h"
#include "BagPicture.h"
#include "BagService.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "engine/Random.h"

using namespace engine;

namespace {

class BagBalls : public Node {
 public:
  BagBalls(int count, Fn done) : toCome_(count), done_(std::move(done)) {
    add<Sprite>({.anchor = corner::bottomRight, .height = 1.2f * size_}, "page/modes/bagCorner.png");
    bag_ = add<BagPicture>(Place{.at = Vec2{-.52f, .2f} * size_}, size_);
    bag_->disable();
    bag_->showCount(shown_);
    pos(outside());
    run(moveTo({1_w, 0}, .2f, ease::out(3)));
    for (int i = 0; i < count; ++i) run(sequence(delay(.525f * float(i)), call([this] { flyBall(); })));
  }

 private:
  Vec2 outside() const { return {1_w + 1.5f * size_, -1.5f * size_}; }

  void flyBall() {
    Sprite* ball = parent()->add<Sprite>({.at = {.5_w, .75_h}, .z = z() - 1, .height = .15_h}, "page/modes/ball2.png");
    const Vec2 full = ball->scale();
    ball->turn(float(roll(360)));
    ball->scale(0);
    ball->run(sequence(scaleTo(full * .25f, .025f), scaleTo(full, .1f)));
    ball->run(sequence(delay(.025f), moveTo({1_w, 0}, .5f, ease::in(3)), call([this] { increaseBallCount(); }), removeSelf()));
  }

  void increaseBallCount() {
    shown_.countBall();
    bag_->showCount(shown_);
    sound("gather.wav");
    if (shown_.full()) bag_->label->run(sequence(delay(.5f), call([] { sound("perfect.wav"); }), blink(5, 1)));
    if (--toCome_ > 0) return;
    run(sequence(scaleTo(1.25f, .05f), scaleTo(1, .1f), delay(shown_.full() ? 2 : 1), moveTo(outside(), .2f), call([this] {
                   remove();
                   fire(done_);
                 })));
  }

  const float size_ = .225_h;
  BagClock shown_ = BagService::get().clock;  // without the balls that are still to land
  BagPicture* bag_ = nullptr;
  int toCome_;
  Fn done_;
};

}  // namespace

void TimedBag::receiveBall(int count, Fn done) {
  if (delegate()->pageState != pages::Game) return;
  BagClock& clock = BagService::get().clock;
  count = std::min(count, clock.missingBalls());
  if (count < 1) return fire(done);
  page()->add<BagBalls>(Place{.z = 99999}, count, std::move(done));
  for (int i = 0; i < count; ++i) clock.countBall();  // not when they land, because the server's count, which includes them, may come first
}
