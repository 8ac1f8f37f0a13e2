#include "MatchView.h"

#include <algorithm>
#include <cmath>

#include "Match.h"
#include "core/Delegate.h"
#include "engine/Particles.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/hud/SmileyNode.h"
#include "game/stadium/Stadium.h"
#include "net/SocketTCP.h"

namespace {

constexpr float longestFrame = .1f;
constexpr float kickEffectLength = 20;  // steps; each of its ten pictures takes two

bool lobbyLost() {
  const Delegate* d = delegate();
  return !d->offline && !d->match.tutorialMatch && !d->mainSocket->connected() && !d->mainSocket->reconnecting();
}

// Blends the last two steps. A body that is 60 units away after one step was put there, so it isn't drawn on the way.
float between(float before, float now, float share) { return std::abs(now - before) < 60 ? std::lerp(before, now, share) : now; }

}  // namespace

void MatchView::update(float dt) {
  MatchContext& context = match_.context;
  MatchStage& stage = match_.stage;
  dt = std::min(dt, longestFrame);
  stage.smileyNode->scrollUpdate(dt);
  match_.powers.moveReverseTimer -= dt;
  match_.chat.step(dt);
  if (lobbyLost() || context.leaving) return;

  const float frames = dt * 60;
  context.frameFactor = frames;
  match_.tutorial.step(frames);
  match_.hints.stepTutorialTick(frames);
  stage.stadium->step(dt);
  if (context.matchOver) {  // the ball's fire and trail still fade
    drawFireball(dt);
    return drawTrail(false);
  }

  stage.scoreBoard->rotateGoldBall(dt);
  match_.moves.hitSoundFrames -= frames;
  for (int side : {1, 2}) stage.player(side)->body.input.frameTime = dt;
  drawKickEffects();
  match_.hints.arrowStep(frames);
  match_.hold.show(dt);
  if (context.onlineRunning) match_.online.onlineFrame(dt);

  const bool playing = context.matchStarted && !context.buttonsHidden;
  if (playing && !play(dt)) return;
  drawFireball(dt);
  const bool ballJustPlaced = context.resetFrames >= MatchContext::framesAfterWhistle - 2;
  drawTrail(playing && stage.ball->visible() && !context.matchOver && !ballJustPlaced);
  drawShadows();
  match_.online.placeLatency();
  match_.controls.mirrorDirections(stage.myPlayer()->isMoveReverse());
}

bool MatchView::play(float dt) {
  const MatchContext& context = match_.context;
  if (context.connectionPause)
    match_.controls.dim();
  else
    match_.controls.light();
  match_.hold.decide(dt);
  if (!context.setup.localSimulation()) match_.online.watchLine(dt);

  if (context.setup.localSimulation() && !context.connectionPause) {
    if (context.menuPaused) return false;
    runSteps(dt);
  } else {
    forgetLastStep();
  }
  drawBodies();
  return true;
}

void MatchView::runSteps(float dt) {
  stepAccumulator_ += dt;
  while (stepAccumulator_ >= stepSeconds) {
    stepAccumulator_ -= stepSeconds;
    if (match_.context.menuPaused) continue;
    before_ = places();
    match_.local.step();
  }
}

MatchView::Places MatchView::places() const {
  const MatchBody& one = match_.stage.player1->body;
  const MatchBody& two = match_.stage.player2->body;
  return {{{one.x, one.y}, {two.x, two.y}, {match_.ball.x, match_.ball.y}, {one.cloneX, one.cloneY}, {two.cloneX, two.cloneY}}};
}

void MatchView::drawBodies() {
  MatchStage& stage = match_.stage;
  const float share = stepAccumulator_ / stepSeconds;
  Places at = places();
  for (size_t i = 0; i < at.size(); ++i) at[i] = {between(before_[i].x, at[i].x, share), between(before_[i].y, at[i].y, share)};

  for (int side : {1, 2}) {
    PlayerActor* figure = stage.player(side);
    figure->setPosition(stage.figurePlace(at[side == 1 ? figure1 : figure2]));
    figure->bootsSprite()->turn(figure->body.legAngle);
    if (auto* clone = figure->body.clone.get()) clone->setPosition(stage.figurePlace(at[side == 1 ? clone1 : clone2]));
  }

  const Vec2 ballAt = stage.ballPlace(at[ball]);
  if (!match_.context.onlineRunning) turnBall((ballAt.x - stage.ball->pos().x) / 1_u);
  stage.ball->pos(ballAt);
  stage.ballFreezeSprite->pos(ballAt);
  stage.bombSprite->pos(ballAt);
  stage.bombSprite->turn(stage.ball->turn());
  stage.fireball->emitter().angle = -engine::heading({-match_.ball.vx, -match_.ball.vy});
}

void MatchView::turnBall(float movedX) { match_.stage.ball->turn(std::fmod(match_.stage.ball->turn() + movedX * 5, 360.f)); }

void MatchView::showKickEffect(int side) {
  Sprite* effect = match_.stage.kickEffects[side];
  effect->pos(match_.stage.ballPlace({match_.ball.x, match_.ball.y}));
  effect->region({0, 0, 50, 50});
  effect->visible(true);
  kickEffectAge_[side] = 0;
}

void MatchView::hideKickEffects() {
  for (Sprite* effect : match_.stage.kickEffects) effect->visible(false);
}

void MatchView::drawKickEffects() {
  for (int side : {1, 2}) {
    Sprite* effect = match_.stage.kickEffects[side];
    if (!effect->visible()) continue;
    kickEffectAge_[side] += match_.context.frameFactor;
    const float age = kickEffectAge_[side];
    const int picture = int(age / 2);
    if (age < kickEffectLength)
      effect->region({float(picture % 5 * 50), float(picture / 5 * 50), 50, 50});
    else
      effect->visible(false);
  }
}

// Moves the fire along the ball's way in small steps, so that a fast ball leaves no gaps in it.
void MatchView::drawFireball(float dt) {
  engine::Particles* fire = match_.stage.fireball;
  const Vec2 to = match_.stage.ball->pos() / fire->scale().x;
  const Vec2 from = fire->active() ? fireballFrom_ : to;
  const int parts = std::max(1, int(std::ceil(dt * 60 - .01f)));
  for (int i = 1; i <= parts; ++i) {
    fire->source(from + (to - from) * (float(i) / float(parts)));
    fire->advance(dt / float(parts));
  }
  fireballFrom_ = to;
}

void MatchView::drawTrail(bool on) {
  const float frames = match_.context.frameFactor;
  const Vec2 to = match_.stage.ball->pos();
  const Vec2 from = trailWasOn_ ? trailFrom_ : to;
  const float clockBefore = trailClock_;
  const int ticks = int(clockBefore + frames);
  trailClock_ += frames - float(ticks);
  for (int tick = 1; tick <= ticks; ++tick) {
    fadeTrail();
    if (on) addTrailDot(from + (to - from) * ((float(tick) - clockBefore) / frames));
  }
  trailWasOn_ = on;
  trailFrom_ = to;
}

void MatchView::addTrailDot(Vec2 at) {
  const MatchStage& stage = match_.stage;
  if (trailPool_.empty()) trailPool_.push_back(stage.trailBatch->add<Sprite>({.hidden = true}, "game/trail.png"));
  Sprite* dot = trail_.emplace_back(trailPool_.back());
  trailPool_.pop_back();
  const Vec2 speed{match_.ball.vx, match_.ball.vy};
  dot->pos(at);
  dot->scale(Vec2{std::max(1.f, speed.length() * .2f), 1} * 1_u * stage.ballScale);
  dot->turn(engine::heading(speed));
  dot->opacity(stage.ball->opacity());
}

// A new dot stays hidden for one tick: the ball still covers its place.
void MatchView::fadeTrail() {
  std::erase_if(trail_, [this](Sprite* dot) {
    const Vec2 scale = dot->scale() - Vec2{.025_u, .025_u};
    const bool gone = dot->opacity() <= 7 || scale.y <= 0;
    dot->visible(!gone);
    dot->scale(scale);
    dot->opacity(dot->opacity() - 7);
    if (gone) trailPool_.push_back(dot);
    return gone;
  });
}

void MatchView::clearTrail() {
  for (Sprite* dot : trail_) dot->visible(false);
  trailPool_.insert(trailPool_.end(), trail_.begin(), trail_.end());
  trail_.clear();
}

void MatchView::drawShadows() {
  const MatchStage& stage = match_.stage;
  for (int side : {1, 2}) {
    const PlayerActor* figure = stage.player(side);
    if (figure->isInvisible()) continue;
    Sprite* shadow = stage.shadows[side];
    shadow->opacity(figure->visible() ? std::clamp(int(255 - (figure->body.y - standY) * 6), 0, 255) : 0);
    shadow->pos({figure->getPosition().x, stage.figurePlace({0, floorLevel + 16}).y});
    shadow->scale({stage.shadowScale * (figure->isSizeUp() ? 2.f : 1.f), stage.shadowScale});
  }
}
