#include "Hints.h"

#include <algorithm>

#include "Atlas.h"
#include "Match.h"
#include "core/AudioManager.h"

namespace {
constexpr Rect tickRegion{0, 0, 70, 77}, crossRegion{80, 0, 70, 77};
}

void Hints::build() {
  MatchStage& stage = match_.stage;
  stage.tutorialArrow = stage.controlsLayer->add<Sprite>({.height = 54_u, .hidden = true}, atlas({81, 48, 35, 54}));
  const Place inCorner{.at = {.5_w - 25_u, .5_h - 30_u}, .height = 38.5_u, .hidden = true};
  const Place besideScore{.at = {121.5_u * getSceneScale(), .5_h - 28_u}, .height = 34.65_u, .hidden = true};
  const Place& place = match_.context.setup.tutorialMatch ? inCorner : besideScore;
  tick_ = match_.page.content()->add<Sprite>(place, Art{"game/tutorialTick.png", tickRegion});
}

void Hints::showArrowAtPosition(Vec2 at, float rotation) {
  Sprite* arrow = match_.stage.tutorialArrow;
  arrow->visible(true);
  arrow->pos(at);
  arrow->turn(rotation);
  arrowAnchor = at;
  bob_ = 0;
  bobDirection_ = -1;
}

void Hints::hideArrow() { match_.stage.tutorialArrow->visible(false); }

bool Hints::arrowShown() const { return match_.stage.tutorialArrow->visible(); }

void Hints::arrowStep(float frames) {
  if (!arrowShown()) return;
  constexpr float reach = 8;
  bob_ = std::clamp(bob_ + bobDirection_ * frames, -reach, reach);
  if (std::abs(bob_) == reach) bobDirection_ = bob_ > 0 ? -1 : 1;
  Sprite* arrow = match_.stage.tutorialArrow;
  arrow->pos(arrowAnchor + (arrow->turn() == 0 ? Vec2{0, 1_u} : Vec2{1_u, 0}) * bob_);
}

void Hints::showTutorialTick(bool correct) {
  if (tick_->visible() && tickKind_ == correct) return;
  tickKind_ = correct;
  sound(correct ? "correct.wav" : "wrong.wav");
  tick_->region(correct ? tickRegion : crossRegion);
  tick_->opacity(0);
  tick_->visible(true);
  tickFrames_ = 0;
}

void Hints::hideTick() { tick_->visible(false); }

void Hints::stepTutorialTick(float frames) {
  if (!tick_->visible()) return;
  tickFrames_ += frames;
  const float rising = 20 * tickFrames_;
  const float falling = 255 - 24 * (tickFrames_ - 59);
  tick_->opacity(int(std::clamp(std::min(rising, falling), 0.f, 255.f)));
  if (falling <= 15) hideTick();
}
