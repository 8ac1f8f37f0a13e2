// How the figures of a match on the device move, and what happens when they meet the ball or each other.
#include <algorithm>
#include <cmath>

#include "LocalMatch.h"
#include "core/AudioManager.h"
#include "engine/Particles.h"
#include "engine/Random.h"
#include "game/bot/OfflineAI.h"
#include "game/figure/PlayerActor.h"
#include "game/hud/ScoreBoard.h"
#include "game/page/Match.h"
#include "game/skills/Api.h"
#include "rooms/cups/Api.h"

namespace {

constexpr float jumpSpeed = match::jumpSpeed, gravity = match::playerGravity;

const PlayerSkillManager& skillFactors() { return *PlayerSkillManager::getInstance(); }

// One step up or down; true on the ground.
bool fall(float& y, float& vy, float pull) {
  y += vy;
  if (y > standY) {
    vy -= pull;
    return false;
  }
  y = standY;
  vy = 0;
  return true;
}

}  // namespace

// ---- Moving

void LocalMatch::stepPlayerPhysics(int side) {
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  if (body.clone) stepClone(side);
  if (figure->isFrozen()) return;
  if (!figure->isComa()) {
    body.x += body.input.getSpeed() * skillFactors().getMoveFactor(side);
    if (body.input.jump && body.y == standY) body.vy = jumpSpeed * skillFactors().getJumpFactor1(side);
  }
  const bool stands = fall(body.y, body.vy, gravity * skillFactors().getJumpFactor2(side));
  if (stands && side == match_.context.mySide) checkScheduleJump();
}

void LocalMatch::checkScheduleJump() {
  const MatchContext& context = match_.context;
  if (!std::exchange(match_.controls.scheduledJump, context.objective().constantJump)) return;
  match_.stage.myPlayer()->body.vy = jumpSpeed * skillFactors().getJumpFactor1(context.mySide);
}

void LocalMatch::stepClone(int side) {
  const MatchContext& context = match_.context;
  const BallPhysics& ball = match_.ball;
  PlayerActor* figure = match_.stage.player(side);
  MatchBody& body = figure->body;
  const float post = -forward(side) * (keeperX + context.stadiumExtraSize.x);
  body.cloneX += (post - body.cloneX) * .2f;
  if (!fall(body.cloneY, body.cloneVy, gravity)) return;

  const bool able = !body.clone->isFrozen() && !body.clone->isComa() && context.ballInPlay && figure->getGoalAreaScale() > .5f;
  const float ballAhead = forward(side) * (ball.x - body.cloneX) - 20;
  const bool ballComes = ballAhead > 0 && ballAhead + 8 * forward(side) * ball.vx < 0;
  const float height = ball.y + 4 * ball.vy;
  if (able && ballComes && height > -10 && height < 35) body.cloneVy = jumpSpeed;
}

// The figures give way by turns, so that neither is the stronger.
void LocalMatch::pushApart() {
  MatchBody& one = match_.stage.player1->body;
  MatchBody& two = match_.stage.player2->body;
  ++stepCounter_;
  const bool secondYields = stepCounter_ % 2 == 1;
  const float playerMinDistance = (match_.stage.player1->playerScale() + match_.stage.player2->playerScale()) * float(match::bodyWidth / 2);
  if (distance({one.x, one.y}, {two.x, two.y}) >= playerMinDistance) return;
  const float gap = std::cos(std::atan2(two.y - one.y, two.x - one.x)) * playerMinDistance;
  if (secondYields)
    two.x = one.x + gap;
  else
    one.x = two.x - gap;
}

void LocalMatch::keepInField() {
  const MatchContext& context = match_.context;
  const MatchStage& stage = match_.stage;
  auto limit = [&](int side) {
    return std::trunc(float(stage.player(side)->body.clone ? match::keptEdgeX : match::openEdgeX) + context.stadiumExtraSize.x);
  };
  for (int side : {1, 2}) {
    float& x = stage.player(side)->body.x;
    x = std::clamp(x, -limit(1), limit(2));
  }
  if (!context.objective().dontLeaveYourSide) return;
  constexpr float beforeMiddle = 10;
  float& x = stage.myPlayer()->body.x;
  x = context.mySide == 1 ? std::min(x, -beforeMiddle) : std::max(x, beforeMiddle);
}

// ---- Meeting the ball

void LocalMatch::stepOfflinePlayer(int side) {
  const MatchStage& stage = match_.stage;
  PlayerActor* figure = stage.player(side);
  MatchBody& body = figure->body;
  if (stage.scoreBoard->visible() && match_.context.localRules.timeWasting) match_.wastingReferee.watch(side, stepSeconds);
  if (!match_.tutorial.trainsAlone()) figure->offlineNormalizeStep(stepSeconds);

  const bool kicks = (body.kickRequest || body.lowKickRequest) && body.kickCooldown < .1f && !figure->isFrozen();
  if (kicks) kick(side);
  const bool headed = !kicks && header(side);
  if (!headed && body.kickCooldown > 0) --body.kickCooldown;
  if (body.clone && match_.context.ballInPlay) cloneSave(side);
}

BallPhysics::Striker LocalMatch::striker(int side) const {
  const PlayerActor* figure = match_.stage.player(side);
  const float scale = figure->playerScale();
  return {.side = side,
          .head = {figure->body.x, figure->body.y + (scale - 1) * 15},
          .scale = scale,
          .kickFactor = skillFactors().getKickFactor(side),
          .frozen = figure->isFrozen(),
          .inAir = figure->body.y != standY};
}

void LocalMatch::kick(int side) {
  const MatchContext& context = match_.context;
  MatchBody& body = match_.stage.player(side)->body;
  const bool high = body.kickRequest;
  body.kickRequest = body.lowKickRequest = false;
  const BallPhysics::Striker who = striker(side);
  if (!match_.stage.ball->visible() || !match_.ball.kickReaches(who)) return;

  match_.powers.touchBomb(side);
  match_.powers.unFreezeBall();
  body.kickCooldown = 5;
  match_.ball.kick(who, high, body.fireShot);
  if (body.fireShot) {
    body.fireShot = context.has(RoomFeature::fireball) || (context.has(RoomFeature::opponentFireball) && side != context.mySide);
    sound("player/fireball.wav");
    match_.stage.fireball->start();
  }
  touched(side);
  match_.tutorial.kicked(high);
  match_.moves.playKickSound();
}

bool LocalMatch::header(int side) {
  BallPhysics& ball = match_.ball;
  const BallPhysics::Striker who = striker(side);
  if (!match_.stage.ball->visible() || !ball.touchesHead(who)) return false;

  match_.powers.touchBomb(side);
  match_.powers.unFreezeBall();
  const float arrivingSpeed = ball.speed();
  ball.head(who);

  // Sets the ball's speed for a computer that dribbles, because it can't aim its headers finely enough.
  const bool dribbles = side != match_.context.mySide && match_.computer.offlineAI->ballControl;
  if (dribbles && who.head.y > standY + 20 && forward(side) * (ball.x - who.head.x) > 0 && std::abs(ball.vy) > 3) {
    ball.vx = forward(side) * (.75f + float(engine::roll(300)) * .01f);
    ball.setLastServerTopPositions();
  }
  if (who.inAir) {
    touched(side);
    match_.moves.headTheBall(side);
  }
  if (arrivingSpeed > 1) match_.moves.playKickSound();
  return true;
}

void LocalMatch::touched(int side) {
  match_.view.showKickEffect(side);
  if (side != match_.context.mySide) match_.computer.offlineAI->sinceBotTouch = 0;
}

void LocalMatch::cloneSave(int side) {
  const PlayerActor* figure = match_.stage.player(side);
  const PlayerActor* clone = figure->body.clone.get();
  const float scale = skillFactors().getScaleFactor(side) + (figure->body.cloneSizedUp ? giantGrowth : 0);
  const float coveredGoal = clone->isFrozen() || clone->isComa() ? .5f : std::min(1.f, figure->getGoalAreaScale());
  if (match_.ball.save(side, scale, coveredGoal) && match_.ball.speed() > 1) match_.moves.playKickSound();
}

void LocalMatch::freeWedgedBall() {
  BallPhysics& ball = match_.ball;
  const PlayerActor* one = match_.stage.player1;
  const PlayerActor* two = match_.stage.player2;
  const bool low = ball.y < -20 && one->body.y < -40 && two->body.y < -40;
  const bool between = (ball.x - one->body.x) * (ball.x - two->body.x) < 0;
  const bool close = fdistance({one->body.x, one->body.y}, {two->body.x, two->body.y}) < (one->playerScale() + two->playerScale()) * 1800;
  const bool wasStuck = std::exchange(stuckBall_, low && between && close);
  if (!wasStuck || !stuckBall_) return;
  match_.powers.explodeBall();
  match_.computer.offlineAI->jamReleased = true;
  ball.ballOnGround = false;
  ball.launch({.x = ball.x, .y = 10, .vy = 5});
}
