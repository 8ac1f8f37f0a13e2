#include "CrowdMotion.h"

#include <algorithm>

#include "engine/Random.h"

void FanMotion::cheer() {
  excitement_ += 2 + float(engine::roll(401)) * .01f;
  changeMood();
}

void FanMotion::changeMood() {
  swayDirection_ = engine::roll(2) ? -1 : 1;
  swaySpeed_ = float(20 + engine::roll(100)) * .01f;
  hesitation_ = float(engine::roll(60));
  excitement_ = std::clamp(excitement_, calm, wild);
}

void FanMotion::step(float frames) {
  if (hesitation_ > 0) hesitation_ -= frames;
  if (hesitation_ <= 0 && (jumping_ || excitement_ > jumpy)) jump(frames);

  turn += swayDirection_ * swaySpeed_ * excitement_ * .5f * frames;
  if (turn * swayDirection_ > 2.5f * excitement_) swayDirection_ = -swayDirection_;
  if (excitement_ > calm) excitement_ -= .01f * frames;
}

void FanMotion::jump(float frames) {
  if (!jumping_) takeOff();
  jumping_ = true;
  height += speed_ * frames;
  speed_ -= .15f * frames;
  if (height >= 0) return;
  height = 0;
  jumping_ = excitement_ > jumpy;
  takeOff();
}
