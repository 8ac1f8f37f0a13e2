#include "PopupLoading.h"

#include <algorithm>
#include <cmath>

namespace {
float spinnerAngle = 0;
}

PopupLoading* PopupLoading::setUp() {
  popup->animated = false;
  popup->closableByBackKey = false;
  return this;
}

float PopupLoading::getRotation() { return spinnerAngle; }

void PopupLoading::build() {
  constexpr float delay = .4f;  // or the screen would flash dark at every quick answer
  fading_ = -delay;
  spinner_ = content()->add<Sprite>({.height = .2_h, .name = "loading"}, "loading.png");
  step(0);
}

void PopupLoading::step(float dt) {
  spinnerAngle = std::fmod(spinnerAngle + dt * 600, 360.f);
  spinner_->turn(spinnerAngle);

  constexpr float fade = .15f;
  constexpr float longestFrame = .1f;  // so that a page that takes long to build doesn't use up the delay
  fading_ += std::min(dt, longestFrame);
  // Stays as dark as a popup that has just gone, because the screen would flash bright between the two.
  if (const int dark = Popup::darkUntilNow()) fading_ = std::max(fading_, fade * float(dark) / Popup::darkness);
  const float shown = std::clamp(fading_ / fade, 0.f, 1.f);
  spinner_->opacity(int(255 * shown));
  popup->overlay->opacity(int(Popup::darkness * shown));
}
