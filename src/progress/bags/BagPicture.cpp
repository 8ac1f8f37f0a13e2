#include "BagPicture.h"

#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "ui/Make.h"

using namespace engine;

BagPicture::BagPicture(float size) : size_(size) {
  name("bag");
  show("Normal");
  fitH(size);
  pictureAnchor({.5f, .15f});
  labelHolder_ = holder->add<Node>({.at = Vec2{.04f, .6325f} * size});
  labelHolder_->turn(-5);
  label = addText(labelHolder_, {}, "", look(.145f * size, {255, 182, 0}, "forcetogrobold").plain().within(.58f * size));
}

void BagPicture::show(const char* pose) {
  setTexture(sformat("%s/bag%s.png", delegate()->specialBundleActive ? "specialBundle" : "page/modes", pose));
}

void BagPicture::showCount(const BagClock& clock) {
  label->text(sformat("%i/%i", clock.bagCompletion, clock.bagCompletionGoalLimit));
  if (ball_) return;
  label->pos({-.085f * size_, 0});
  label->maxWidth(.42f * size_);
  ball_ = labelHolder_->add<Sprite>({.at = {.21f * size_, 0}, .height = .135f * size_}, "page/modes/bagBall.png");
  ball_->opacity(200);
  ball_->turn(float(roll(360)));
  ball_->run(forever(turnBy(80, 1)));
}

void BagPicture::arrive() {
  const auto land = [this] {
    show("Normal");
    for (int i = 0; i < 3; ++i) sound("bounce2.wav");
  };
  show("Falling");
  visible(false);
  pos({0, .75_h});
  turn(roll(2) ? 30 : -30);
  run(sequence(delay(.25f), call([this] { visible(true); }), moveTo({}, .75f, ease::in(2)), call(land), scaleTo(Vec2{1, .85f}, .08f),
               scaleTo(1, .4f, ease::out(3))));
  run(sequence(delay(.95f), turnTo(0, .1f)));
}

void BagPicture::open() {
  labelHolder_->visible(false);
  show("Open");
}
