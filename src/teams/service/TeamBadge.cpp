#include "TeamBadge.h"

#include <algorithm>

#include "scenes/home/Api.h"

namespace {
engine::Deadline inFiveMinutes() { return engine::Deadline::in(5 * 60); }
}  // namespace

bool TeamBadge::isDue() {
  if (nextCount_.left() > 0) return false;
  nextCount_ = inFiveMinutes();
  return true;
}

void TeamBadge::take(int count, Of what) {
  count_ = std::clamp(count, 0, 99);
  what_ = what;
}

void TeamBadge::seen() {
  nextCount_ = inFiveMinutes();
  hide();
}

void TeamBadge::wallSeen() {
  if (what_ == Of::messages) seen();
}

void TeamBadge::forget() {
  nextCount_ = {};
  hide();
}

void TeamBadge::hide() {
  count_ = 0;
  ModesScene::hideTeamBadge();
}
