#include "Advance.h"

#include <algorithm>

#include "Conditions.h"
#include "InputFeed.h"
#include "Measures.h"
#include "Referee.h"

namespace match {
namespace {

constexpr double ballPace = 0.6375;  // how far a ball with a speed of 1 flies in a step
constexpr double ballFall = 0.1275;
// Air drag takes a hundredth of the ball's horizontal speed in 1 / 0.85 steps. So one step leaves 0.99 to the power of 0.85.
// `airKeepsLog` is the logarithm of that.
constexpr double airKeeps = 0.9914936004303152;
constexpr double airKeepsLog = -0.00854278547547585;

constexpr double kickCooldownSteps = 5;
constexpr int buttSteps = 11;
constexpr int buttLandsAt = 5;  // steps before its end

// The foot's offset. A kick swings the foot, walking shifts it, and it always returns.
constexpr double swingSpeed = 15;
constexpr double swingReach = 50;
constexpr double footAtRest = 30;  // from farther out no new kick begins
constexpr double footStride = 4;
constexpr double footReturn = 0.15;  // of its offset, in a step

class NormalStep : Referee {
 public:
  NormalStep(State& state, const Rules& rules, const Inputs& inputs, std::vector<Event>* events)
      : Referee(state, rules, events, 1 / stepsPerSecond, {}), feed_(inputs, state.time) {}
  void run();

 private:
  void play(int64_t begin);
  void apply(int p, const InputEvent& input);

  void move(int p);
  void jump(int p) { state.players[p].vy = rules.skills[p].jump * jumpSpeed; }
  void moveClone(int p);
  void separate(bool leftGivesWay);

  void fly();
  int parts(double pace) const;  // in how many parts the ball flies, so that it doesn't jump over what it should hit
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
  now = begin + normalStepUs;
  if (state.phase != Phase::Over) play(begin);
  state.time = now;
}

void NormalStep::play(int64_t begin) {
  for (Pressed& pressed : pressed_) pressed = {};
  int presser = 0;
  while (const InputEvent* input = feed_.next(now, presser)) apply(presser, *input);
  if (state.phase <= Phase::Countdown) return countDown();
  if (state.phase == Phase::Play) runClock();
  if (state.phase == Phase::Over) return;

  for (int p : {0, 1}) move(p);
  separate(begin / normalStepUs % 2 != 0);
  if (!isBallFrozen(state)) fly();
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
  if (!isUnderWay(state)) return;
  if ((input.actions & button::jump) && !isHelpless(player)) {
    if (player.y != groundY && player.vy < -lateFallSpeed) {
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
  if (isFrozen(player)) {
    player.y = std::max(player.y, groundY);
    return moveClone(p);
  }
  if (!isKnockedOut(player)) {
    player.x += skills.move * (field.walk(p) * walkSpeed);
    if (pressed_[p].jump && player.y == groundY) jump(p);
  }
  player.y += player.vy;
  if (player.y > groundY) {
    player.vy -= weightOf(skills.jump) * playerGravity;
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
  if (!hasClone(player)) return;
  constexpr double homing = 0.2;  // of the way that is left
  const double home = -Field::seen(p, keeperX + field.width);
  player.cloneX += (home - player.cloneX) * homing;
  player.cloneY += player.cloneVy;
  if (player.cloneY > groundY) {
    player.cloneVy -= playerGravity;
  } else {
    player.cloneY = groundY;
    player.cloneVy = 0;
  }
  if (state.phase == Phase::Play && field.keeperJumps(p, {state.ballVx, state.ballVy})) player.cloneVy = jumpSpeed;
}

// They take turns in giving way.
void NormalStep::separate(bool leftGivesWay) {
  auto& [left, right] = state.players;
  const double apart = (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * 0.5 * bodyWidth;
  const Vec leftFeet{left.x, left.y};
  const Vec rightFeet{right.x, right.y};
  if (!(distance2(leftFeet, rightFeet) < apart * apart)) return;
  const Angle way = towards(leftFeet, rightFeet);
  if (leftGivesWay) {
    left.x = right.x - apart * way.cos;
  } else {
    right.x = left.x + apart * way.cos;
  }
}

void NormalStep::fly() {
  const double ballSpeed = rules.ballSpeed;
  const double pace = ballSpeed * ballPace;
  state.ballVx *= ballSpeed == 1 ? airKeeps : mm::expSmall(ballSpeed * airKeepsLog);
  const int count = parts(pace);
  for (int part = 1; part <= count; ++part) {
    const Vec before = ball();
    place({before.x + pace * state.ballVx / count, before.y + state.ballVy * pace / count});
    meetFloor(part == count);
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
  constexpr double mostCuts = 999;
  const double way = speed({state.ballVx, state.ballVy}) * pace;
  const double longestPart = field.radius * 0.9;
  if (!(way > longestPart)) return 1;
  const double cuts = std::max(0.0, std::min(way / longestPart, mostCuts));
  return int(cuts) + 1;
}

void NormalStep::meetFloor(bool falls) {
  if (state.ballY > field.floor) {
    state.ballGrounded = false;
    if (falls) state.ballVy -= double(rules.ballSpeed) * ballFall * rules.ballGravity;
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
  const bool canKick = player.kickCooldown < 0.1 && !isFrozen(player);
  if (canKick && (player.kickHigh || player.kickLow)) {
    kick(p, kickCooldownSteps);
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
  constexpr double healing = 0.5;
  if (player.damage > 0) player.damage = std::max(player.damage - healing, 0.0);
  if (player.hitCooldown > 0) player.hitCooldown -= dt;
}

void NormalStep::runPenalty(int p) {
  PlayerState& player = state.players[p];
  if (!(player.penaltyDelay > 0)) return;
  player.penaltyDelay -= dt;
  if (player.penaltyDelay > roundingSlack) return;
  player.penaltyDelay = -1;
  if (state.phase != Phase::Play) return;
  freeze(p, penaltySeconds);
  event(EventKind::WastingPenalty, p);
}

void NormalStep::header(int p, Circle head) {
  PlayerState& player = state.players[p];
  touchBomb(p);
  thaw();
  const Angle way = towards(ball(), head.centre);
  const double radius = mm::sqrt(head.r2);
  const Vec pushed = outside(head.centre, way, radius);
  place(slidOut(pushed, head.centre, radius, way.cos > 0, field.floor, field.wall));
  bounceOff(p, way, true);
  const bool airborne = player.y != groundY;
  event(EventKind::BallTouched, p, airborne ? touch::airborne : 0);

  // A jumping player head-butts a ball that is in front of his face.
  const bool jumping = airborne && head.centre.y > groundY && !isFrozen(player);
  const bool ahead = Field::seen(p, state.ballX) > Field::seen(p, head.centre.x) + 10 && state.ballY > head.centre.y - 10;
  if (jumping && ahead && player.kickCount == 0) player.kickCount = buttSteps;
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
    foot -= Field::seen(p, swingSpeed);
    if (Field::seen(p, foot) < -swingReach) {
      player.swinging = false;
      if (isFrozen(player)) chipIce(p);
      hit(p, false);
    }
  } else {
    if (!isHelpless(player)) foot += field.walk(p) * footStride;
    foot -= foot * footReturn;
  }
  const bool ready = -footAtRest < foot && foot < footAtRest;
  const bool high = ready && pressed_[p].highKick;
  const bool low = ready && pressed_[p].lowKick && !pressed_[p].highKick;
  if (low || (high && !canHitEachOther(rules, state))) {
    player.swinging = true;
  } else if (high && player.kickCount == 0) {
    player.kickCount = buttSteps;
  }
  butt(p);
}

void NormalStep::butt(int p) {
  PlayerState& player = state.players[p];
  // The rule differs between the two players. Keep it so, because all clients and hosts follow it.
  const bool brokenOff = player.footOffset <= -footAtRest && (p == 0 || player.kickCount <= buttLandsAt);
  if (player.swinging || brokenOff) {
    player.kickCount = 0;
  } else if (player.kickCount > 0) {
    --player.kickCount;
    if (player.kickCount == buttLandsAt) hit(p, true);
  }
}

}  // namespace

void advance(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events) {
  if (rules.precise) return advancePrecise(state, rules, inputs, until, events);
  NormalStep step(state, rules, inputs, events);
  while (due(state, until, normalStepUs)) step.run();
}

}  // namespace match
