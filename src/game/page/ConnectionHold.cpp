#include "ConnectionHold.h"

#include <cmath>

#include "Match.h"
#include "core/Delegate.h"
#include "engine/Random.h"
#include "game/hud/ScoreBoard.h"

void ConnectionHold::pretend() {
  match_.context.connectionPause = true;
  fakePauseTime_ = float(1 + engine::roll(5));
  pauseCountdown = 10;
  match_.stage.pauseOverlay->visible(true);
}

void ConnectionHold::lift() {
  match_.context.connectionPause = false;
  fakePauseTime_.reset();
  match_.stage.pauseOverlay->visible(false);
}

void ConnectionHold::decide(float dt) {
  MatchContext& context = match_.context;
  bool held = context.connectionPause;
  if (!context.setup.localSimulation()) {
    held = match_.online.holdsPlay();
  } else if (fakePauseTime_) {
    *fakePauseTime_ -= dt;
    held = *fakePauseTime_ >= 0;
    if (!held) fakePauseTime_.reset();
  }
  if (held && !context.connectionPause) pauseCountdown = float(delegate()->number("pauseWaitTime"));
  context.connectionPause = held;
  match_.stage.pauseOverlay->visible(held);
}

void ConnectionHold::show(float dt) {
  const MatchStage& stage = match_.stage;
  if (!stage.pauseOverlay->visible()) {
    blinkRising_ = true;
    blinkOpacity_ = blinkHold_ = 0;
    reportedProblemSide_ = 0;
    return showWarning(0);
  }
  stage.pauseSpinner->turn(stage.pauseSpinner->turn() + 7.5f * match_.context.frameFactor);
  stage.pauseCountdownLabel->visible(pauseCountdown >= 0);
  if (pauseCountdown > 0) {
    pauseCountdown = std::max(0.f, pauseCountdown - dt);
    stage.pauseCountdownLabel->text(to_string(int(std::ceil(pauseCountdown))));
  }

  blink();
  const int side = match_.online.problemSide();
  showWarning(side);
  if (side == 0 || side == reportedProblemSide_) return;
  reportedProblemSide_ = side;
  match_.online.onUpdateConnectionProblem(side);
}

void ConnectionHold::blink() {
  const float frames = match_.context.frameFactor;
  if (blinkHold_ > 0) {
    blinkHold_ -= frames;
    return;
  }
  engine::approach(blinkOpacity_, blinkRising_ ? 255 : 0, .85f, frames);
  if (blinkRising_ && blinkOpacity_ > 254) {
    blinkRising_ = false;
    blinkHold_ = 10;
  } else if (!blinkRising_ && blinkOpacity_ < 1) {
    blinkRising_ = true;
  }
}

void ConnectionHold::showWarning(int troubledSide) const {
  const ScoreBoard* board = match_.stage.scoreBoard;
  if (board->warningIcon) {
    board->warningIcon->visible(match_.stage.pauseOverlay->visible());
    board->warningIcon->opacity(int(blinkOpacity_));
  }
  for (int side : {1, 2}) {
    Label* name = side == 1 ? board->name1Label : board->name2Label;
    name->tint(side == troubledSide ? Color{255, 50, 50} : Color{});
    name->opacity(side == troubledSide ? int(blinkOpacity_) : 255);
  }
}
