#include "PopupLoading.h"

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
  spinner_ = content()->add<Sprite>({.height = .2_h, .name = "loading"}, "loading.png");
  spinner_->turn(spinnerAngle);
}

void PopupLoading::step(float dt) {
  spinnerAngle = std::fmod(spinnerAngle + dt * 600, 360.f);
  spinner_->turn(spinnerAngle);
}
