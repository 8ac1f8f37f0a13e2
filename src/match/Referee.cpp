#include "Referee.h"

#include <algorithm>
#include <cmath>

#include "Conditions.h"
#include "Measures.h"

namespace match {
namespace {

constexpr double goalPauseSeconds = 2;
constexpr double goldenGoalSeconds = 10000;  // as good as for ever

// Hits.
constexpr double usualDamage = 30;
constexpr double sizedUpDamage = 37.5;
constexpr double buttGain = 1.5;
constexpr double fullDamage = 100;
constexpr double hitCooldownSeconds = 0.2;
constexpr double comaSeconds = 2;

// The heights that kicks aim at.
constexpr double lowPowershotY = -30;
constexpr double lowShotY = -65;
constexpr double highShotBelowBar = 15;

// The ball's speeds, per normal step.
constexpr double lowShotRise = 1;
constexpr double fastestBounce = 10;
constexpr double slowestFloorBounce = 2;
constexpr double slowestFireball = 5;
constexpr double releaseSpeed = 5;

// Factors on its speed in a bounce.
constexpr double jumpingHeaderBounce = 1.75;
constexpr double dullBounce = 0.75;  // floor and ceiling
constexpr double netBounce = 0.4;
constexpr double wallBounce = 1.2;

// What a player takes along into a kick-off.
PlayerState carriedOver(const PlayerState& old) {
  PlayerState next;
  next.powershot = old.powershot;
  next.score = old.score;
  next.buttons = old.buttons;
  next.breakKicks = old.breakKicks;
  next.footOffset = old.footOffset;
  next.swinging = old.swinging;
  next.kickCount = old.kickCount;
  next.cloneX = old.cloneX;
  next.cloneY = old.cloneY;
  next.cloneVy = old.cloneVy;
  next.cloneSizeUp = old.cloneSizeUp;
  return next;
}

}  // namespace

bool due(const State& state, int64_t until, int64_t length) {
  return state.time < until && uint64_t(until) - uint64_t(state.time) >= uint64_t(length);
}

Referee::Referee(State& state, const Rules& rules, std::vector<Event>* events, double dt, Units units)
    : state(state), rules(rules), field(state, rules), dt(dt), units(units), events_(events) {}

void Referee::event(EventKind kind, int player, int value) {
  if (events_) events_->push_back({now, kind, int8_t(player), uint8_t(value)});
}

bool Referee::ends(double& timer) {
  if (!(timer > 0)) return false;
  timer -= dt;
  if (timer >= timerSlack) return false;
  timer = 0;
  return true;
}

void Referee::countDown() {
  state.phaseTime -= dt;
  const double countdown = double(rules.countdownUs) * 1e-6;
  if (state.phase == Phase::Waiting && state.phaseTime <= countdown + roundingSlack) state.phase = Phase::Countdown;
  if (state.phaseTime > roundingSlack) return;
  state.phase = Phase::Play;
  state.phaseTime = 0;
  launch({0, kickOffY}, 0, 0);
  for (PlayerState& player : state.players) player.powershot = rules.continuousPowershot;
  ++state.kickoffs;
  event(EventKind::MatchStarted);
  if (rules.bomb) armBomb(0);
}

void Referee::runClock() {
  if (!rules.timed) return;
  state.clock -= dt;
  if (state.clock >= 0) return;
  const bool level = state.players[0].score == state.players[1].score;
  if (!rules.goldenGoal || state.golden || !level) return finish();
  state.golden = true;
  state.clock = goldenGoalSeconds;
  event(EventKind::GoldenGoal);
}

void Referee::testGoal() {
  for (int p : {0, 1}) {
    const bool scores = Field::seen(p, state.ballX) > goalLineX + field.width && state.ballY < goalAreaY(state, 1 - p);
    if (!scores) continue;
    state.lastGoalSide = sideOf(1 - p);
    ++state.players[p].score;
    state.phase = Phase::Pause;
    state.phaseTime = goalPauseSeconds;
    state.bombArmed = false;
    if (lastGoal(rules, state)) state.clock = 0;
    return event(EventKind::Goal, p);
  }
}

void Referee::pause() {
  state.phaseTime -= dt;
  if (state.phaseTime > roundingSlack) return;
  if (lastGoal(rules, state)) return finish();
  kickOff();
}

void Referee::finish() {
  state.phase = Phase::Over;
  state.phaseTime = 0;
  state.clock = 0;
  event(EventKind::MatchOver);
}

void Referee::kickOff() {
  state.phase = Phase::Play;
  state.phaseTime = 0;
  const double speed = (draw() % 101) / 100.0 * 1.5 + 2.5;  // 2.5 to 4
  const double toConceder = state.lastGoalSide == sideOf(1) ? speed : -speed;
  launch({0, kickOffY}, toConceder * units.vx, 0);
  state.wasteZone = draw() % wasteZones;
  state.fireball = false;
  state.ballFreezeTime = 0;
  state.stuckTime = 0;
  state.crossbarContactAt = -1;
  ++state.kickoffs;
  for (int p : {0, 1}) {
    PlayerState& player = state.players[p];
    player = carriedOver(player);
    player.x = -Field::seen(p, startX + field.width);
    player.goalArea = rules.goalArea;
    if (rules.continuousPowershot) player.powershot = true;
  }
  state.bombArmed = false;
  state.nextBombTime = 0;
  event(EventKind::Kickoff);
  if (rules.bomb) armBomb(0);
}

void Referee::setButtons(int p, const InputEvent& input) {
  PlayerState& player = state.players[p];
  player.buttons = isHelpless(player) ? 0 : input.buttons & button::held;
}

bool Referee::pressKicks(int p, uint8_t actions) {
  PlayerState& player = state.players[p];
  const bool high = actions & button::highKick;
  const bool low = actions & button::lowKick;
  if ((!high && !low) || isKnockedOut(player)) return false;
  if (high) player.kickHigh = true;
  if (low) player.kickLow = true;
  event(EventKind::KickPressed, p, (high ? kickKey::high : 0) | (low ? kickKey::low : 0));
  return true;
}

void Referee::useItem(int p, Item item) {
  PlayerState& user = state.players[p];
  PlayerState& other = state.players[1 - p];
  const double seconds = rules.powerSeconds;
  const bool secondBomb = item == Item::ExplodeBall && state.bombArmed;
  if (state.phase != Phase::Play || !powerAllowed(rules, item) || secondBomb) return event(EventKind::ItemRefused, p, int(item));
  switch (item) {
    case Item::Freeze:
      freeze(1 - p, seconds);
      break;
    case Item::GoalLarge:
      other.goalArea = largeGoal;
      other.goalSizeTime = seconds;
      break;
    case Item::GoalSmall:
      user.goalArea = smallGoal;
      user.goalSizeTime = seconds;
      break;
    case Item::MoveReverse:
      other.reverseTime = seconds;
      break;
    case Item::PlayerUp:
      user.sizeUpTime = seconds;
      user.frozenTime = 0;
      if (isKnockedOut(user)) {
        user.comaTime = 0;
        user.damage = 0;
        event(EventKind::ComaEnded, p);
      }
      break;
    case Item::Invisibility:
      user.invisibleTime = seconds;
      break;
    case Item::Clone:
      user.cloneTime = seconds;
      user.frozenTime = 0;
      user.cloneSizeUp = isSizedUp(user);
      user.cloneX = user.x;
      user.cloneY = user.y;
      user.cloneVy = 0;
      break;
    case Item::BallFreeze:
      state.fireball = false;
      state.ballVx = 0;
      state.ballVy = 0;
      state.ballFreezeTime = seconds * 0.5;
      event(EventKind::BallFrozen, p);
      break;
    case Item::PlusTime:
      state.clock += plusSeconds;
      break;
    case Item::Powershot:
      user.powershot = true;
      break;
    case Item::ExplodeBall:
      armBomb(p);
      break;
    case Item::None:
      break;
  }
  event(EventKind::ItemUsed, p, int(item));
}

// In the precise step, a player who is stopped also forgets the kick or jump that he was about to do.
void Referee::stop(PlayerState& player) {
  player.buttons = 0;
  if (!rules.precise) return;
  player.kickHigh = false;
  player.kickLow = false;
  player.jumpQueued = false;
}

void Referee::freeze(int p, double seconds) {
  PlayerState& player = state.players[p];
  player.frozenTime = seconds;
  player.breakKicks = int(draw() % 6) + 10;  // 10 to 15
  stop(player);
  if (rules.precise) player.vy = 0;
}

void Referee::chipIce(int p) {
  PlayerState& player = state.players[p];
  event(EventKind::FreezeKick, p);
  --player.breakKicks;
  if (player.breakKicks > 0) return;
  player.frozenTime = 0;
  event(EventKind::EffectEnded, p, int(Item::Freeze));
}

void Referee::knockOut(int p) {
  PlayerState& player = state.players[p];
  stop(player);
  player.frozenTime = 0;
  player.comaTime = comaSeconds;
  player.damage = fullDamage;
  event(EventKind::ComaStarted, p);
}

void Referee::hit(int p, bool strong) {
  if (!rules.hits || !canHitEachOther(rules, state)) return;
  PlayerState& victim = state.players[1 - p];
  const bool immune = isKnockedOut(victim) || isSizedUp(victim) || victim.hitCooldown > 0;
  if (!immune || !rules.precise) event(EventKind::PlayerHit, p, strong);
  if (immune) return;
  victim.hitCooldown = hitCooldownSeconds;
  const double damage = isSizedUp(state.players[p]) ? sizedUpDamage : usualDamage;
  victim.damage += strong ? damage * buttGain : damage;
  if (victim.damage > fullDamage) knockOut(1 - p);
}

// A player who isn't losing may not hang about at his own goal with nobody near. He is warned first, then he gets a card, and soon after it
// he is frozen.
void Referee::watchWasting(int p) {
  PlayerState& player = state.players[p];
  const PlayerState& other = state.players[1 - p];
  const bool warned = player.wasting;
  const bool losing = player.score < other.score;
  const bool wastes = Field::seen(p, player.x) < wasteZoneX + int(state.wasteZone) && Field::seen(p, other.x) > nobodyNearX;
  if (warned && isFrozen(player)) {
    player.wasting = false;
    player.wasteTime = 0;
  }

  if (!losing && wastes && !player.wasting) {
    player.wasteTime += dt;
    player.wasting = player.wasteTime > warnedAfter;
  } else if (!losing) {
    if (player.wasteTime > 0 || (player.wasting && !wastes)) player.wasteTime -= dt;
    if (!wastes && player.wasteTime < pardonedBelow) player.wasting = false;
  }

  const bool ignoresWarning = player.wasting && wastes;
  if (ignoresWarning) player.warnTime += dt;
  if (ignoresWarning && player.warnTime > cardAfter) {
    player.wasting = false;
    player.wasteTime = 0;
    player.warnTime = 0;
    player.penaltyDelay = penaltyAfter;
    event(EventKind::WastingCard, p);
  }
  if (player.wasting != warned) event(EventKind::WastingWarning, p, player.wasting);
}

void Referee::place(Vec to) {
  state.ballX = to.x;
  state.ballY = to.y;
}

void Referee::launch(Vec from, double vx, double vy) {
  place(from);
  state.ballVx = vx;
  state.ballVy = vy + units.lift;
  if (!rules.precise) state.ballGrounded = false;
}

void Referee::thaw() {
  if (!isBallFrozen(state)) return;
  state.ballFreezeTime = 0;
  event(EventKind::BallUnfrozen);
}

void Referee::endJuggling() {
  for (PlayerState& player : state.players) player.juggles = 0;
}

void Referee::kick(int p, double cooldown) {
  PlayerState& player = state.players[p];
  if (field.kickReaches(p)) {
    touchBomb(p);
    thaw();
    player.kickCooldown = cooldown;
    shoot(p);
  } else {
    event(EventKind::KickMissed, p);
  }
  player.kickHigh = false;
  player.kickLow = false;
}

void Referee::shoot(int p) {
  PlayerState& player = state.players[p];
  const double kick = rules.skills[p].kick;
  const double goalLine = Field::seen(p, goalLineX + field.width);
  const double bar = barHeight(double(state.players[1 - p].goalArea));
  endJuggling();
  Vec velocity;
  if (player.powershot) {
    const double top = rules.precise ? bar : goalAreaY(state, 1 - p);
    velocity = powershot(ball(), {goalLine, player.kickHigh ? top : lowPowershotY}, kick);
    player.powershot = rules.continuousPowershot;
    state.fireball = true;
    event(EventKind::BallTouched, p, touch::kick | touch::powershot);
  } else {
    velocity = shot(ball(), {goalLine, player.kickLow ? lowShotY : bar - highShotBelowBar}, kick);
    if (player.kickLow) velocity.y = std::min(velocity.y, lowShotRise);
    event(EventKind::BallTouched, p, touch::kick);
  }
  state.ballVx = velocity.x * units.vx;
  state.ballVy = velocity.y * units.vy + units.lift;
}

void Referee::bounceOff(int p, Angle toCentre, bool head) {
  Vec velocity = reflected({state.ballVx, state.ballVy}, toCentre);
  if (head) {
    if (state.players[p].y != groundY) velocity = {velocity.x * jumpingHeaderBounce, velocity.y * jumpingHeaderBounce};
    velocity = juggled(p, velocity);
  }
  const Vec fastest{units.vx * fastestBounce, units.vy * fastestBounce};
  state.ballVx = std::max(-fastest.x, std::min(velocity.x, fastest.x));
  state.ballVy = std::max(-fastest.y, std::min(velocity.y, fastest.y));
}

// Stops endless juggling: after a few steep headers on a player's own half, the ball flies off flatter each time.
Vec Referee::juggled(int p, Vec velocity) {
  constexpr int freeJuggles = 5;
  constexpr int lastCounted = 11;
  PlayerState& player = state.players[p];
  const bool rises = velocity.y > units.vy * 3;
  if (!rises) return velocity;
  const bool steep = std::fabs(velocity.x) < units.vx * 1.5;
  const bool onOwnHalf = Field::seen(p, state.ballX) < 0;
  if (steep && onOwnHalf) {
    state.players[1 - p].juggles = 0;
    if (player.juggles <= lastCounted) player.juggles += 2;
  }
  if (player.juggles <= freeJuggles) return velocity;
  const double excess = player.juggles - freeJuggles;
  return {velocity.x * (excess * 0.8 + 0.2), velocity.y * (1 - excess / 30)};
}

void Referee::bounceOffFloor(bool lands) {
  state.ballY = field.floor;
  const bool settles = state.ballVy > units.vy * -slowestFloorBounce;
  state.ballVy = settles ? 0 : state.ballVy * -dullBounce * rules.ballBounce;
  if (!lands) return;
  endJuggling();
  event(EventKind::BallFloor);
}

void Referee::bounceOffWall(int p) {
  state.ballX = Field::seen(1 - p, field.wall);
  const bool inNet = state.ballY < goalAreaY(state, p);
  state.ballVx = -state.ballVx * (inNet ? netBounce : wallBounce);
  endJuggling();
  event(EventKind::BallWall);
}

void Referee::bounceOffCeiling() {
  state.ballY = field.ceiling;
  state.ballVx *= dullBounce;
  state.ballVy = std::min(state.ballVy * (rules.ballBounce * -dullBounce), -units.vy);
  event(EventKind::BallCeiling);
}

void Referee::bounceOffBar(Vec bar, double radius) {
  const Angle way = towardsBar(ball(), bar);
  place(outside(bar, way, radius));
  const Vec velocity = reflected({state.ballVx, state.ballVy}, way);
  state.ballVx = velocity.x;
  state.ballVy = velocity.y;
  event(EventKind::BallCrossbar);
}

void Referee::coolFireball() {
  const double slow = units.vy * slowestFireball;
  if (state.ballVx * state.ballVx + state.ballVy * state.ballVy < slow * slow) state.fireball = false;
}

void Referee::release() {
  state.stuckTime = 0;
  explodeBomb();
  constexpr double aboveHeads = 10;
  launch({state.ballX, aboveHeads}, 0, units.vy * releaseSpeed);
  event(EventKind::BallReleased);
}

void Referee::armBomb(int owner) {
  int32_t fuse = rules.bombMin;
  if (rules.bombMax > rules.bombMin) {
    const uint64_t choices = uint64_t(int64_t(rules.bombMax) - rules.bombMin) + 1;
    fuse = int32_t(uint32_t(fuse) + uint32_t(draw() % choices));
  }
  state.bombArmed = true;
  state.bombOwner = uint32_t(owner);
  state.bombFuse = fuse;
  state.bombFuseTotal = fuse;
  event(EventKind::BombArmed, owner, fuse);
}

void Referee::burnFuse() {
  if (state.bombFuse > 0) state.bombFuse -= dt;
  if (state.bombFuse < timerSlack) explodeBomb();
}

void Referee::explodeBomb() {
  if (!state.bombArmed) return;
  state.bombArmed = false;
  thaw();
  event(EventKind::BombExploded, int(state.bombOwner));
  for (int p : {0, 1}) {
    if (distance2({state.players[p].x, state.players[p].y}, ball()) < blastRadius * blastRadius) knockOut(p);
  }
  if (rules.bomb) state.nextBombTime = draw() % 4 + 3;  // 3 to 6 seconds
}

void Referee::touchBomb(int p) {
  if (!rules.bomb && state.bombOwner == uint32_t(1 - p)) explodeBomb();
}

}  // namespace match
