#include "Referee.h"

#include <algorithm>
#include <cmath>

namespace match {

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
  if (timer >= 0.001) return false;
  timer = 0;
  return true;
}

void Referee::countDown() {
  state.phaseTime -= dt;
  if (state.phase == Phase::Waiting && state.phaseTime <= double(rules.countdownUs) * 1e-6 + 1e-9) state.phase = Phase::Countdown;
  if (state.phaseTime > 1e-9) return;
  state.phase = Phase::Play;
  state.phaseTime = 0;
  launch({0, 100}, 0, 0);
  for (PlayerState& player : state.players) player.powershot = rules.continuousPowershot;
  ++state.kickoffs;
  event(EventKind::MatchStarted);
  if (rules.bomb) armBomb(0);
}

void Referee::runClock() {
  if (!rules.timed) return;
  state.clock -= dt;
  if (state.clock >= 0) return;
  if (!rules.goldenGoal || state.golden || state.players[0].score != state.players[1].score) return finish();
  state.golden = true;
  state.clock = 10000;
  event(EventKind::GoldenGoal);
}

void Referee::testGoal() {
  for (int p : {0, 1}) {
    if (!(Field::seen(p, state.ballX) > 221 + field.width && state.ballY < goalAreaY(state, 1 - p))) continue;
    state.lastGoalSide = sideOf(1 - p);
    ++state.players[p].score;
    state.phase = Phase::Pause;
    state.phaseTime = 2;
    state.bombArmed = false;
    if (lastGoal(rules, state)) state.clock = 0;
    return event(EventKind::Goal, p);
  }
}

void Referee::pause() {
  state.phaseTime -= dt;
  if (state.phaseTime > 1e-9) return;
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
  const double speed = (draw() % 101) / 100.0 * 1.5 + 2.5;
  launch({0, 100}, (state.lastGoalSide == 2 ? speed : -speed) * units.vx, 0);  // to the one who conceded
  state.wasteZone = draw() % 61;
  state.fireball = false;
  state.ballFreezeTime = state.stuckTime = 0;
  state.crossbarContactAt = -1;
  ++state.kickoffs;
  for (int p : {0, 1}) {
    PlayerState& old = state.players[p];
    PlayerState next;
    next.x = -Field::seen(p, 150 + field.width);
    next.goalArea = rules.goalArea;
    next.powershot = old.powershot || rules.continuousPowershot;
    next.score = old.score;
    next.buttons = old.buttons;
    next.breakKicks = old.breakKicks;
    next.footOffset = old.footOffset, next.swinging = old.swinging, next.kickCount = old.kickCount;
    next.cloneX = old.cloneX, next.cloneY = old.cloneY, next.cloneVy = old.cloneVy, next.cloneSizeUp = old.cloneSizeUp;
    old = next;
  }
  state.bombArmed = false;
  state.nextBombTime = 0;
  event(EventKind::Kickoff);
  if (rules.bomb) armBomb(0);
}

void Referee::setButtons(int p, const InputEvent& input) {
  PlayerState& player = state.players[p];
  player.buttons = player.frozenTime > 0 || player.comaTime > 0 ? 0 : input.buttons & button::held;
}

bool Referee::pressKicks(int p, uint8_t actions) {
  PlayerState& player = state.players[p];
  const bool high = actions & button::highKick, low = actions & button::lowKick;
  if ((!high && !low) || player.comaTime > 0) return false;
  if (high) player.kickHigh = true;
  if (low) player.kickLow = true;
  event(EventKind::KickPressed, p, (high ? kickKey::high : 0) | (low ? kickKey::low : 0));
  return true;
}

void Referee::useItem(int p, Item item) {
  PlayerState &user = state.players[p], &other = state.players[1 - p];
  const double seconds = rules.powerSeconds;
  if (state.phase != Phase::Play || !powerAllowed(rules, item) || (item == Item::ExplodeBall && state.bombArmed)) {
    return event(EventKind::ItemRefused, p, int(item));
  }
  switch (item) {
    case Item::Freeze:
      freeze(1 - p, seconds);
      break;
    case Item::GoalLarge:
      other.goalArea = 1.5, other.goalSizeTime = seconds;
      break;
    case Item::GoalSmall:
      user.goalArea = 0.5, user.goalSizeTime = seconds;
      break;
    case Item::MoveReverse:
      other.reverseTime = seconds;
      break;
    case Item::PlayerUp:
      user.sizeUpTime = seconds;
      user.frozenTime = 0;
      if (user.comaTime > 0) {
        user.comaTime = user.damage = 0;
        event(EventKind::ComaEnded, p);
      }
      break;
    case Item::Invisibility:
      user.invisibleTime = seconds;
      break;
    case Item::Clone:
      user.cloneTime = seconds;
      user.frozenTime = 0;
      user.cloneSizeUp = user.sizeUpTime > 0;
      user.cloneX = user.x, user.cloneY = user.y, user.cloneVy = 0;
      break;
    case Item::BallFreeze:
      state.fireball = false;
      state.ballVx = state.ballVy = 0;
      state.ballFreezeTime = seconds * 0.5;
      event(EventKind::BallFrozen, p);
      break;
    case Item::PlusTime:
      state.clock += 30;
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

// In the precise step, who is stopped also forgets what he was about to do.
void Referee::stop(PlayerState& player) {
  player.buttons = 0;
  if (rules.precise) player.kickHigh = player.kickLow = player.jumpQueued = false;
}

void Referee::freeze(int p, double seconds) {
  PlayerState& player = state.players[p];
  player.frozenTime = seconds;
  player.breakKicks = int(draw() % 6) + 10;
  stop(player);
  if (rules.precise) player.vy = 0;
}

void Referee::chipIce(int p) {
  PlayerState& player = state.players[p];
  event(EventKind::FreezeKick, p);
  if (--player.breakKicks > 0) return;
  player.frozenTime = 0;
  event(EventKind::EffectEnded, p, int(Item::Freeze));
}

void Referee::knockOut(int p) {
  PlayerState& player = state.players[p];
  stop(player);
  player.frozenTime = 0;
  player.comaTime = 2;
  player.damage = 100;
  event(EventKind::ComaStarted, p);
}

void Referee::hit(int p, bool strong) {
  if (!rules.hits || !canHitEachOther(rules, state)) return;
  PlayerState& victim = state.players[1 - p];
  const bool immune = victim.comaTime > 0 || victim.sizeUpTime > 0 || victim.hitCooldown > 0;
  if (!immune || !rules.precise) event(EventKind::PlayerHit, p, strong);
  if (immune) return;
  victim.hitCooldown = 0.2;
  victim.damage += (state.players[p].sizeUpTime > 0 ? 37.5 : 30) * (strong ? 1.5 : 1);
  if (victim.damage > 100) knockOut(1 - p);
}

// Who isn't losing may not hang about at his own goal with nobody near. After 6 s there he is warned, 4 s later he gets a card, which
// soon freezes him.
void Referee::watchWasting(int p) {
  PlayerState& player = state.players[p];
  const PlayerState& other = state.players[1 - p];
  const bool warned = player.wasting, losing = player.score < other.score;
  const bool wastes = Field::seen(p, player.x) < int(state.wasteZone) - 150 && Field::seen(p, other.x) > -100;
  if (warned && player.frozenTime > 0) player.wasting = false, player.wasteTime = 0;

  bool counts = player.wasting && wastes;  // towards the card
  if (!losing && wastes && !player.wasting) {
    player.wasteTime += dt;
    counts = player.wasting = player.wasteTime > 6;
  } else if (!losing) {
    if (player.wasteTime > 0 || (player.wasting && !wastes)) player.wasteTime -= dt;
    if (!wastes && player.wasteTime < 3) player.wasting = false;
  }
  if (counts && (player.warnTime += dt) > 4) {
    player.wasting = false;
    player.wasteTime = player.warnTime = 0;
    player.penaltyDelay = 1.5;
    event(EventKind::WastingCard, p);
  }
  if (player.wasting != warned) event(EventKind::WastingWarning, p, player.wasting);
}

void Referee::launch(Vec from, double vx, double vy) {
  place(from);
  state.ballVx = vx;
  state.ballVy = vy + units.lift;
  if (!rules.precise) state.ballGrounded = false;
}

void Referee::thaw() {
  if (!(state.ballFreezeTime > 0)) return;
  state.ballFreezeTime = 0;
  event(EventKind::BallUnfrozen);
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
  player.kickHigh = player.kickLow = false;
}

void Referee::shoot(int p) {
  PlayerState& player = state.players[p];
  const double kick = rules.skills[p].kick, goalLine = Field::seen(p, 221 + field.width);
  const double bar = double(state.players[1 - p].goalArea) * 120 - 83;
  endJuggling();
  Vec v;
  if (player.powershot) {
    const double top = rules.precise ? bar : goalAreaY(state, 1 - p);
    v = powershot(ball(), {goalLine, player.kickHigh ? top : -30}, kick);
    player.powershot = rules.continuousPowershot;
    state.fireball = true;
    event(EventKind::BallTouched, p, touch::kick | touch::powershot);
  } else {
    v = shot(ball(), {goalLine, player.kickLow ? -65 : bar - 15}, kick);
    if (player.kickLow) v.y = std::min(v.y, 1.0);
    event(EventKind::BallTouched, p, touch::kick);
  }
  state.ballVx = v.x * units.vx;
  state.ballVy = v.y * units.vy + units.lift;
}

void Referee::bounceOff(int p, Angle toCentre, bool head) {
  PlayerState& player = state.players[p];
  Vec v = reflected({state.ballVx, state.ballVy}, toCentre);
  if (head && player.y != groundY) v = {v.x * 1.75, v.y * 1.75};
  if (head && v.y > units.vy * 3) {
    if (std::fabs(v.x) < units.vx * 1.5 && Field::seen(p, state.ballX) < 0) {
      state.players[1 - p].juggles = 0;
      if (player.juggles <= 11) player.juggles += 2;
    }
    if (player.juggles > 5) {
      const double more = player.juggles - 5;
      v = {v.x * (more * 0.8 + 0.2), v.y * (1 - more / 30)};
    }
  }
  state.ballVx = std::max(units.vx * -10, std::min(v.x, units.vx * 10));
  state.ballVy = std::max(units.vy * -10, std::min(v.y, units.vy * 10));
}

void Referee::bounceOffFloor(bool lands) {
  state.ballY = field.floor;
  state.ballVy = state.ballVy > units.vy * -2 ? 0 : state.ballVy * -0.75 * rules.ballBounce;
  if (!lands) return;
  endJuggling();
  event(EventKind::BallFloor);
}

void Referee::bounceOffWall(int p) {
  state.ballX = Field::seen(1 - p, field.wall);
  state.ballVx = -state.ballVx * (state.ballY < goalAreaY(state, p) ? 0.4 : 1.2);
  endJuggling();
  event(EventKind::BallWall);
}

void Referee::bounceOffCeiling() {
  state.ballY = field.ceiling;
  state.ballVx *= 0.75;
  state.ballVy = std::min(state.ballVy * (rules.ballBounce * -0.75), -units.vy);
  event(EventKind::BallCeiling);
}

void Referee::bounceOffBar(Vec bar, double radius) {
  const Angle way = towardsBar(ball(), bar);
  place(outside(bar, way, radius));
  const Vec v = reflected({state.ballVx, state.ballVy}, way);
  state.ballVx = v.x, state.ballVy = v.y;
  event(EventKind::BallCrossbar);
}

void Referee::coolFireball() {
  const double slow = units.vy * 5;
  if (state.ballVx * state.ballVx + state.ballVy * state.ballVy < slow * slow) state.fireball = false;
}

void Referee::release() {
  state.stuckTime = 0;
  explodeBomb();
  launch({state.ballX, 10}, 0, units.vy * 5);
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
  state.bombFuse = state.bombFuseTotal = fuse;
  event(EventKind::BombArmed, owner, fuse);
}

void Referee::burnFuse() {
  if (state.bombFuse > 0) state.bombFuse -= dt;
  if (state.bombFuse < 0.001) explodeBomb();
}

void Referee::explodeBomb() {
  if (!state.bombArmed) return;
  state.bombArmed = false;
  thaw();
  event(EventKind::BombExploded, int(state.bombOwner));
  for (int p : {0, 1}) {
    if (distance2({state.players[p].x, state.players[p].y}, ball()) < 10000) knockOut(p);
  }
  if (rules.bomb) state.nextBombTime = (draw() & 3) + 3;
}

void Referee::touchBomb(int p) {
  if (!rules.bomb && state.bombOwner == uint32_t(1 - p)) explodeBomb();
}

}  // namespace match
