#include "PopupLoading.h"

#include <algorithm>
#include <cmath>

#include "engine/Clock.h"

namespace {
float spinnerAngle = 0;
float fading = 0;     // seconds; negative before the overlay shows
double lastStep = 0;  // by `engine::seconds`
}  // namespace

PopupLoading* PopupLoading::setUp() {
  popup->animated = false;
  popup->closableByBackKey = false;
  return this;
}

float PopupLoading::getRotation() { return spinnerAngle; }

void PopupLoading::build() {
  constexpr float delay = .4f;  // or the screen would flash dark at every quick answer
  // Continues the delay of an overlay that has just gone before it showed, because the player has been waiting since then.
  const bool waitsOn = fading < 0 && engine::seconds() - lastStep < .1;
  if (!waitsOn) fading = -delay;
  spinner_ = content()->add<Sprite>({.height = .2_h, .name = "loading"}, "loading.png");
  step(0);
}

void PopupLoading::step(float dt) {
  spinnerAngle = std::fmod(spinnerAngle + dt * 600, 360.f);
  spinner_->turn(spinnerAngle);
  lastStep = engine::seconds();

  constexpr float fade = .15f;
  constexpr float longestFrame = .1f;  // so that a page that takes long to build doesn't use up the delay
  fading += std::min(dt, longestFrame);
  // Stays as dark as a popup that has just gone, because the screen would flash bright between the two.
  if (const int dark = Popup::darkUntilNow()) fading = std::max(fading, fade * float(dark) / Popup::darkness);
  const float shown = std::clamp(fading / fade, 0.f, 1.f);
  spinner_->opacity(int(255 * shown));
  popup->overlay->opacity(int(Popup::darkness * shown));
}
