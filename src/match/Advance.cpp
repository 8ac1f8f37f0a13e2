#include "Advance.h"

#include <algorithm>

#include "InputFeed.h"
#include "Referee.h"

namespace match {
namespace {

constexpr int64_t stepLength = 16667;

class NormalStep : Referee {
 public:
  NormalStep(State& state, const Rules& rules, const Inputs& inputs, std::vector<Event>* events)
      : Referee(state, rules, events, 1 / 60.0, {}), feed_(inputs, state.time) {}
  void run();

 private:
  void play(int64_t begin);
  void apply(int p, const InputEvent& input);

  void move(int p);
  void jump(int p) { state.players[p].vy = rules.skills[p].jump * 6.0; }
  void moveClone(int p);
  void separate(bool odd);

  void fly();
  int parts(double pace) const;  // so that no step takes the ball past what it should hit
  void meetFloor(bool falls);
  void meetWalls();
  double meetBars();

  void turn(int p);  // his timers, then what he does to the ball
  void runEffects(int p);
  void runPenalty(int p);
  void header(int p, Circle head);
  void block(int p);  // by his clone

  void squeeze();
  void runTimers();
  void swing(int p);  // the leg
  void butt(int p);   // the head

  struct Pressed {
    bool jump = false, highKick = false, lowKick = false;
  };
  InputFeed feed_;
  Pressed pressed_[2];  // in this step
};

void NormalStep::run() {
  const int64_t begin = state.time;
  now = begin + stepLength;
  if (state.phase != Phase::Over) play(begin);
  state.time = now;
}

void NormalStep::play(int64_t begin) {
  pressed_[0] = pressed_[1] = {};
  for (int p; const InputEvent* input = feed_.next(now, p);) apply(p, *input);
  if (state.phase <= Phase::Countdown) return countDown();
  if (state.phase == Phase::Play) runClock();
  if (state.phase == Phase::Over) return;

  for (int p : {0, 1}) move(p);
  separate(begin / stepLength % 2 != 0);
  if (!(state.ballFreezeTime > 0)) fly();
  for (int p : {0, 1}) turn(p);
  squeeze();
  coolFireball();
  runTimers();
  for (int p : {0, 1}) swing(p);
  for (PlayerState& player : state.players) player.x = field.holdInside(player.x);

  if (state.phase == Phase::Pause) {
    pause();
  } else if (state.phase == Phase::Play) {
    testGoal();
  }
}

void NormalStep::apply(int p, const InputEvent& input) {
  if (input.item != Item::None) return useItem(p, input.item);
  setButtons(p, input);
  PlayerState& player = state.players[p];
  if (state.phase != Phase::Play && state.phase != Phase::Pause) return;
  if (input.actions & button::jump && !(player.frozenTime > 0 || player.comaTime > 0)) {
    if (player.y != groundY && player.vy < -4) {
      player.jumpQueued = true;
    } else {
      pressed_[p].jump = true;
    }
  }
  if (!pressKicks(p, input.actions)) return;
  if (input.actions & button::highKick) pressed_[p].highKick = true;
  if (input.actions & button::lowKick) pressed_[p].lowKick = true;
}

void NormalStep::move(int p) {
  PlayerState& player = state.players[p];
  const Skills& skills = rules.skills[p];
  if (player.frozenTime > 0) {
    player.y = std::max(player.y, groundY);
    return moveClone(p);
  }
  if (!(player.comaTime > 0)) {
    player.x += skills.move * (field.walk(p) * 2.5);
    if (pressed_[p].jump && player.y == groundY) jump(p);
  }
  player.y += player.vy;
  if (player.y > groundY) {
    const double f = (skills.jump - 1.0) * 0.5 + 1;
    player.vy -= f * f * 0.4;
  } else {
    player.y = groundY;
    player.vy = 0;
    if (player.jumpQueued) jump(p);
    player.jumpQueued = false;
  }
  moveClone(p);
}

void NormalStep::moveClone(int p) {
  PlayerState& player = state.players[p];
  if (!(player.cloneTime > 0)) return;
  player.cloneX += (-Field::seen(p, 225 + field.width) - player.cloneX) * 0.2;
  player.cloneY += player.cloneVy;
  if (player.cloneY > groundY) {
    player.cloneVy -= 0.4;
  } else {
    player.cloneY = groundY;
    player.cloneVy = 0;
  }
  if (state.phase == Phase::Play && field.keeperJumps(p, {state.ballVx, state.ballVy})) player.cloneVy = 6;
}

// They take turns in giving way.
void NormalStep::separate(bool odd) {
  auto& [left, right] = state.players;
  const double apart = (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * 0.5 * 35;
  const Vec a{left.x, left.y}, b{right.x, right.y};
  if (!(distance2(a, b) < apart * apart)) return;
  const Angle way = towards(a, b);
  if (odd) {
    left.x = right.x - apart * way.cos;
  } else {
    right.x = left.x + apart * way.cos;
  }
}

void NormalStep::fly() {
  const double ballSpeed = rules.ballSpeed, pace = ballSpeed * 0.6375;
  // The air takes a hundredth in 1 / 0.85 steps: these are 0.99 to the power of 0.85, and its logarithm.
  state.ballVx *= ballSpeed == 1 ? 0.9914936004303152 : mm::expSmall(ballSpeed * -0.00854278547547585);
  const int n = parts(pace);
  for (int part = 1; part <= n; ++part) {
    const Vec before = ball();
    place({before.x + pace * state.ballVx / n, before.y + state.ballVy * pace / n});
    meetFloor(part == n);
    meetWalls();
    const double bar = meetBars();
    if (field.inGoal(before.x) && before.y < bar && state.ballY >= bar) {
      state.ballY = before.y;
      state.ballVy = -state.ballVy;
    }
  }
}

int NormalStep::parts(double pace) const {
  if (rules.ballSpeed == 1 && rules.ballSize == 1) return 1;
  const double way = speed({state.ballVx, state.ballVy}) * pace, most = field.radius * 0.9;
  return way > most ? int(std::max(0.0, std::min(way / most, 999.0))) + 1 : 1;
}

void NormalStep::meetFloor(bool falls) {
  if (state.ballY > field.floor) {
    state.ballGrounded = false;
    if (falls) state.ballVy -= double(rules.ballSpeed) * 0.1275 * rules.ballGravity;
    return;
  }
  const bool lands = !state.ballGrounded;
  state.ballGrounded = true;
  bounceOffFloor(lands);
}

void NormalStep::meetWalls() {
  if (state.ballX > field.wall) {
    bounceOffWall(1);
  } else if (state.ballX < -field.wall) {
    bounceOffWall(0);
  } else if (state.ballY > field.ceiling) {
    bounceOffCeiling();
  }
}

// The height of the bar near the ball, 0 for none.
double NormalStep::meetBars() {
  if (!field.nearBar(ball())) return 0;
  for (int i = 0; i < barPoints(field.growth); ++i) {
    const Vec bar = field.bar(i, ball());
    if (distance2(ball(), bar) < field.radius * field.radius) bounceOffBar(bar, field.radius);
  }
  return field.bar(0, ball()).y;
}

void NormalStep::turn(int p) {
  PlayerState& player = state.players[p];
  if (rules.timeWasting) watchWasting(p);
  runEffects(p);
  runPenalty(p);
  const Circle head = field.head(p, {player.x, player.y});
  if (player.kickCooldown < 0.1 && !(player.frozenTime > 0) && (player.kickHigh || player.kickLow)) {
    kick(p, 5);
  } else if (head.holds(ball())) {
    header(p, head);
  } else if (player.kickCooldown > 0) {
    player.kickCooldown -= 1;
  }
  if (field.keeperBlocks(p, ball())) block(p);
}

void NormalStep::runEffects(int p) {
  PlayerState& player = state.players[p];
  auto run = [&](double& timer, Item item) {
    if (ends(timer)) event(EventKind::EffectEnded, p, int(item));
  };
  run(player.invisibleTime, Item::Invisibility);
  run(player.frozenTime, Item::Freeze);
  run(player.reverseTime, Item::MoveReverse);
  run(player.sizeUpTime, Item::PlayerUp);
  if (ends(player.comaTime)) {
    player.damage = 0;
    event(EventKind::ComaEnded, p);
  }
  run(player.cloneTime, Item::Clone);
  if (player.damage > 0) player.damage = std::max(player.damage - 0.5, 0.0);
  if (player.hitCooldown > 0) player.hitCooldown -= dt;
}

void NormalStep::runPenalty(int p) {
  PlayerState& player = state.players[p];
  if (!(player.penaltyDelay > 0)) return;
  player.penaltyDelay -= dt;
  if (player.penaltyDelay > 1e-9) return;
  player.penaltyDelay = -1;
  if (state.phase != Phase::Play) return;
  freeze(p, 10);
  event(EventKind::WastingPenalty, p);
}

void NormalStep::header(int p, Circle head) {
  PlayerState& player = state.players[p];
  touchBomb(p);
  thaw();
  const Angle way = towards(ball(), head.centre);
  const double radius = mm::sqrt(head.r2);
  place(slidOut(outside(head.centre, way, radius), head.centre, radius, way.cos > 0, field.floor, field.wall));
  bounceOff(p, way, true);
  const bool airborne = player.y != groundY;
  event(EventKind::BallTouched, p, airborne ? touch::airborne : 0);

  const bool ahead = Field::seen(p, state.ballX) > Field::seen(p, head.centre.x) + 10 && state.ballY > head.centre.y - 10;
  if (airborne && head.centre.y > groundY && !(player.frozenTime > 0) && ahead && player.kickCount == 0) player.kickCount = 11;
}

void NormalStep::block(int p) {
  const Circle keeper = field.keeper(p, ball());
  const Angle way = towards(ball(), keeper.centre);
  place(outside(keeper.centre, way, mm::sqrt(keeper.r2)));
  bounceOff(p, way, false);
  event(EventKind::BallTouched, p, touch::clone);
}

void NormalStep::squeeze() {
  const bool squeezed = field.squeezed();
  if (squeezed && state.stuckTime > 0) release();
  state.stuckTime = squeezed ? state.stuckTime + dt : 0;
}

void NormalStep::runTimers() {
  if (ends(state.ballFreezeTime)) event(EventKind::BallUnfrozen);
  for (int p : {0, 1}) {
    if (!ends(state.players[p].goalSizeTime)) continue;
    state.players[p].goalArea = rules.goalArea;
    event(EventKind::EffectEnded, p, int(Item::GoalLarge));
  }
  if (state.bombArmed) burnFuse();
  if (ends(state.nextBombTime)) armBomb(0);
}

void NormalStep::swing(int p) {
  PlayerState& player = state.players[p];
  double& foot = player.footOffset;
  if (player.swinging) {
    foot -= Field::seen(p, 15);
    if (Field::seen(p, foot) < -50) {
      player.swinging = false;
      if (player.frozenTime > 0) chipIce(p);
      hit(p, false);
    }
  } else {
    if (!(player.comaTime > 0) && !(player.frozenTime > 0)) foot += field.walk(p) * 4;
    foot -= foot * 0.15;
  }
  const bool inRange = -30 < foot && foot < 30;
  const bool high = inRange && pressed_[p].highKick, low = inRange && pressed_[p].lowKick && !pressed_[p].highKick;
  if (low || (high && !canHitEachOther(rules, state))) {
    player.swinging = true;
  } else if (high && player.kickCount == 0) {
    player.kickCount = 11;
  }
  butt(p);
}

void NormalStep::butt(int p) {
  PlayerState& player = state.players[p];
  const bool cut = player.footOffset <= -30 && (p == 0 || player.kickCount <= 5);
  if (player.swinging || cut) {
    player.kickCount = 0;
  } else if (player.kickCount >= 1 && --player.kickCount == 5) {
    hit(p, true);
  }
}

}  // namespace

void advance(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events) {
  if (rules.precise) return advancePrecise(state, rules, inputs, until, events);
  NormalStep step(state, rules, inputs, events);
  while (due(state, until, stepLength)) step.run();
}

}  // namespace match
