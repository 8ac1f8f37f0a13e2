#include "BallPhysics.h"

#include <algorithm>
#include <cmath>

#include "Pitch.h"

namespace {
constexpr float wallX = match::wallX, nearBarX = match::nearBarX, nearBarY = match::nearBarY, barFrontX = match::barFrontX;

match::Vec placeOf(const Flight& ball) { return {ball.x, ball.y}; }
match::Vec velocityOf(const Flight& ball) { return {ball.vx, ball.vy}; }
Flight flightOf(match::Vec place, match::Vec velocity) { return {float(place.x), float(place.y), float(velocity.x), float(velocity.y)}; }
}  // namespace

float BallPhysics::ballGrowth() const { return float(match::ballGrowth(pitch.rules)); }
float BallPhysics::grownReach2(float r2) const { return float(match::grownReach(pitch.rules, r2)); }
float BallPhysics::speed() const { return std::hypot(vx, vy); }
float BallPhysics::ballFloor() const { return floorLevel + ballGrowth(); }
float BallPhysics::wall() const { return pitch.extraWidth + wallX - ballGrowth(); }

void BallPhysics::hit(Surface surface) const {
  if (onBounce) onBounce(surface);
}

// ---- Flight

void BallPhysics::launch(Flight flight) {
  static_cast<Flight&>(*this) = flight;
  keyBall_ = flight;
  keyFrames_ = 0;
}

// Into how many parts a step is split. None may move the ball by more than its radius, or it could pass through the bar.
int BallPhysics::ballParts(float speedX, float speedY, float frames) const {
  if (pitch.rules.ballSpeed == 1 && pitch.rules.ballSize == 1) return 1;
  const float way = std::hypot(speedX, speedY) * .6375f * pitch.rules.ballSpeed * frames;
  const float longest = (ballGrowth() + 10) * .9f;
  return way > longest ? int(way / longest) + 1 : 1;
}

void BallPhysics::step() {
  if (frozen) return;
  const int parts = ballParts(vx, vy, 1);
  const float frames = 1 / float(parts);
  for (int i = 0; i < parts; ++i) {
    keyFrames_ += frames;
    if (stepBallPhysics(*this, frames, false)) calculateServerBallPosition(frames);
  }
}

// Repeats the flight since `keyBall_` in even steps, so that the ball bounces the same way however its steps were split.
void BallPhysics::calculateServerBallPosition(float frames) {
  const float longest = std::clamp(frames, .05f, 1.f);
  for (float left = keyFrames_; left > .001f;) {
    const float part = std::min(left, longest / float(ballParts(keyBall_.vx, keyBall_.vy, longest)));
    stepBallPhysics(keyBall_, part, true);
    left -= part;
  }
  launch(keyBall_);
}

bool BallPhysics::stepBallPhysics(Flight& ball, float frames, bool replay) {
  const Flight from = ball;
  const float k = frames * .85f * pitch.rules.ballSpeed;
  ball.vx *= std::pow(.99f, k);
  ball.x += ball.vx * .75f * k;
  ball.y += ball.vy * .75f * k;
  return meetFloor(ball, k * .15f * pitch.rules.ballGravity, replay) || meetWalls(ball, replay) || meetCrossbar(ball, from, replay);
}

bool BallPhysics::meetFloor(Flight& ball, float pull, bool replay) {
  if (ball.y > ballFloor()) {
    if (!replay) ballOnGround = false;
    ball.vy -= pull;
    return false;
  }
  if (!replay) return true;
  ball.y = ballFloor();
  if (!ballOnGround) {
    ballOnGround = true;
    resetJuggling();
    hit(Surface::ground);
  }
  ball.vy = ball.vy > -2 ? 0 : ball.vy * -.75f * pitch.rules.ballBounce;
  return false;
}

bool BallPhysics::meetWalls(Flight& ball, bool replay) {
  const float ceiling = pitch.extraHeight + match::ceilingY - ballGrowth();
  const bool atWall = std::abs(ball.x) > wall();
  if (!atWall && ball.y <= ceiling) return false;
  if (!replay) return true;
  hit(Surface::ground);
  if (atWall) {
    resetJuggling();
    ball.x = std::copysign(wall(), ball.x);
    const bool inNet = ball.y < crossbar(ball.x);
    ball.vx *= inNet ? -.4f : -1.2f;
  } else {
    ball.y = ceiling;
    ball.vy = std::min(-1.f, ball.vy * -.75f * pitch.rules.ballBounce);
    ball.vx *= .75f;
  }
  return false;
}

bool BallPhysics::meetCrossbar(Flight& ball, Flight from, bool replay) {
  if (ball.y >= nearBarY || std::abs(ball.x) <= nearBarX + pitch.extraWidth) return false;
  const float barY = crossbar(ball.x);
  const float growth = ballGrowth();
  for (int i = 0; i < match::barPoints(growth); ++i) {
    match::Vec point{match::barPointX(i, ball.x, growth, pitch.extraWidth), barY};
    if (growth < 0 && std::abs(ball.x) > std::abs(point.x)) point.x = ball.x;  // or a small ball would drop in between bar and wall
    if (match::distance2(placeOf(ball), point) >= grownReach2(replay ? 100 : 120)) continue;
    if (!replay) return true;
    hit(Surface::post);
    const match::Angle toBar = match::towardsBar(placeOf(ball), point);
    ball = flightOf(match::outside(point, toBar, 10 + growth), match::reflected(velocityOf(ball), toBar));
  }

  const bool roseThroughBar = std::abs(from.x) > barFrontX + pitch.extraWidth && from.y < barY && ball.y >= barY;
  if (!roseThroughBar || !replay) return roseThroughBar;
  ball.y = from.y;
  ball.vy = -ball.vy;
  return false;
}

// ---- Boots and heads

bool BallPhysics::kickReaches(const Striker& who) const {
  const bool before = forward(who.side) * (x - who.head.x) > 0;
  return before && match::distance2(placeOf(*this), {who.head.x, who.head.y - 10}) < grownReach2(who.scale * 2500);
}

void BallPhysics::kick(const Striker& who, bool high, bool fireShot) {
  const float goalX = forward(who.side) * (goalLine + pitch.extraWidth);
  const float barY = crossbar(goalX);
  match::Vec velocity = fireShot ? match::powershot(placeOf(*this), {goalX, high ? barY : -30}, who.kickFactor)
                                 : match::shot(placeOf(*this), {goalX, high ? barY - 15 : -65}, who.kickFactor);
  if (!high && !fireShot) velocity.y = std::min(velocity.y, 1.);
  resetJuggling();
  launch(flightOf(placeOf(*this), velocity));
}

float BallPhysics::headReach2(const Striker& who) const { return grownReach2(who.scale * 900 * (who.frozen ? 1.15f : 1)); }

bool BallPhysics::touchesHead(const Striker& who) const { return match::distance2(placeOf(*this), who.head) < headReach2(who); }

void BallPhysics::head(const Striker& who) {
  const double radius = std::sqrt(headReach2(who));
  const match::Angle toHead = match::towards(placeOf(*this), who.head);
  const match::Vec place = match::slidOut(match::outside(who.head, toHead, radius), who.head, radius, toHead.cos > 0, ballFloor(), wall());
  match::Vec velocity = match::reflected(velocityOf(*this), toHead);
  if (who.inAir) velocity = {velocity.x * 1.75, velocity.y * 1.75};
  x = float(place.x);
  if (velocity.y > 3) juggle(who.side, velocity);
  rebound(place, velocity);
}

// Nobody keeps the ball on his head for ever in his own half: it gets lower and slips off.
void BallPhysics::juggle(int side, match::Vec& velocity) {
  int& count = juggleCounts_[side == 2];
  if (std::abs(velocity.x) < 1.5 && forward(side) * x < 0) {
    if (count <= 11) count += 2;
    juggleCounts_[side == 1] = 0;
  }
  const int tooMany = count - 5;
  if (tooMany > 0) velocity = {velocity.x * (tooMany * .8 + .2), velocity.y * (1 - tooMany / 30.)};
}

bool BallPhysics::save(int side, float scale, float coveredGoal) {
  const match::Vec hands{-forward(side) * (keeperX + pitch.extraWidth), y - 15};
  const float reach2 = grownReach2(scale * 900);
  if (match::distance2(placeOf(*this), hands) >= reach2 || y >= crossbarHeight(coveredGoal)) return false;
  const match::Angle toHands = match::towards(placeOf(*this), hands);
  rebound(match::outside(hands, toHands, std::sqrt(reach2)), match::reflected(velocityOf(*this), toHands));
  return true;
}

void BallPhysics::rebound(match::Vec place, match::Vec velocity) {
  launch(flightOf(place, {std::clamp(velocity.x, -10., 10.), std::clamp(velocity.y, -10., 10.)}));
}
