#include <algorithm>
#include <cmath>

#include "Advance.h"
#include "Conditions.h"
#include "InputFeed.h"
#include "Lookout.h"
#include "Measures.h"
#include "Referee.h"

namespace match {
namespace {

constexpr double stepSeconds = 0.004;
constexpr double justOutside = 1.000000001;  // times a radius
constexpr int mostEncounters = 64;           // a ball with more at once is trapped, and must not hold up the match

constexpr double buttSeconds = 6 / stepsPerSecond;
constexpr double swingSeconds = 4 / stepsPerSecond;
constexpr double kickCooldownSeconds = 5 / stepsPerSecond;
constexpr double longestSqueeze = 1 / stepsPerSecond;
constexpr double cloneJumpSpeed = 372;  // per second, with its lift

class PreciseStep : Referee {
 public:
  PreciseStep(State& state, const Rules& rules, const Inputs& inputs, std::vector<Event>* events)
      : Referee(state, rules, events, stepSeconds, unitsOf(rules)),
        feed_(inputs, state.time),
        motion_(state, rules, field),
        lookout_(state, field, motion_) {}
  void run();

 private:
  static Units unitsOf(const Rules& rules) {
    constexpr double ballRateInDrag = 38.0869;
    const double halfStepOfFall = Motion::ballGravity(rules) / (2 * stepsPerSecond);
    return {.vx = rules.ballSpeed * ballRateInDrag, .vy = rules.ballSpeed * ballRate, .lift = halfStepOfFall};
  }

  void play();
  void at(double elapsed);  // sets the clock to this many seconds into the step
  double moment() const { return double(state.time) * 1e-6 + elapsed_; }

  void apply(int p, const InputEvent& input);
  void pressJump(int p);
  void jump(int p);
  double lift(int p) const { return motion_.weight(p) * 0.2; }  // half of what a normal step takes from his speed
  void tryKick(int p);

  void flow(double to);
  void answer(Encounter encounter);  // with a bounce or a landing
  void land(int p);
  void meet(int p, bool head);
  Circle circleOf(int p, bool head) const;  // his head, or else his clone

  void resolveOverlaps();
  void resolve(Encounter encounter);
  void pushOut(int p, Circle circle);
  void pushOffBar(Vec bar);
  Vec outOf(Vec centre, int side) const;

  void separate();
  void jumpClones();
  void squeeze();
  void runTimers(int p);
  void runKicks(int p);
  bool spent(double& timer) const;  // like `ends`, but to the last nanosecond

  InputFeed feed_;
  Motion motion_;
  const Lookout lookout_;
  double elapsed_ = 0;  // in this step
};

void PreciseStep::run() {
  if (state.phase != Phase::Over) play();
  state.time += preciseStepUs;
}

void PreciseStep::play() {
  at(0);
  int presser = 0;
  while (const InputEvent* input = feed_.next(state.time + preciseStepUs, presser)) {
    flow(double(input->time - state.time) * 1e-6);
    apply(presser, *input);
  }
  flow(stepSeconds);
  at(stepSeconds);
  if (state.phase <= Phase::Countdown) return countDown();

  separate();
  jumpClones();
  squeeze();
  coolFireball();
  if (ends(state.ballFreezeTime)) event(EventKind::BallUnfrozen);
  for (int p : {0, 1}) runTimers(p);
  if (state.bombArmed) {
    state.bombFuse -= dt;  // even from 0, unlike in the normal step
    if (state.bombFuse < timerSlack) explodeBomb();
  } else if (ends(state.nextBombTime)) {
    armBomb(0);
  }

  if (state.phase == Phase::Pause) return pause();
  if (rules.timeWasting) {
    for (int p : {0, 1}) watchWasting(p);
  }
  testGoal();
  if (state.phase == Phase::Play) runClock();
}

void PreciseStep::at(double elapsed) {
  elapsed_ = elapsed;
  now = state.time + int64_t(elapsed * 1e6 + 0.5);
}

void PreciseStep::apply(int p, const InputEvent& input) {
  if (input.item != Item::None) return useItem(p, input.item);
  setButtons(p, input);
  if (!isUnderWay(state)) return;
  PlayerState& player = state.players[p];
  if ((input.actions & button::jump) && !isHelpless(player)) pressJump(p);
  if (!pressKicks(p, input.actions)) return;
  if (player.swingLeft < 0 && player.kickHitLeft < 0) {
    if ((input.actions & button::highKick) && canHitEachOther(rules, state)) {
      player.kickHitLeft = buttSeconds;
    } else {
      player.swingLeft = swingSeconds;
    }
  }
  tryKick(p);
}

void PreciseStep::pressJump(int p) {
  PlayerState& player = state.players[p];
  if (player.y == groundY && player.vy == 0) {
    jump(p);
  } else if (player.vy < (lift(p) - lateFallSpeed) * stepsPerSecond) {
    player.jumpQueued = true;
  }
}

void PreciseStep::jump(int p) { state.players[p].vy = (rules.skills[p].jump * jumpSpeed + lift(p)) * stepsPerSecond; }

void PreciseStep::tryKick(int p) {
  const PlayerState& player = state.players[p];
  if (player.kickCooldown > roundingSlack || isFrozen(player)) return;
  if (player.kickHigh || player.kickLow) kick(p, kickCooldownSeconds);
}

// From one encounter to the next.
void PreciseStep::flow(double to) {
  if (!(elapsed_ < to)) return;
  if (!isUnderWay(state)) return at(to);
  for (int encounters = 0; to - elapsed_ > 1e-12; ++encounters) {
    const double left = to - elapsed_;
    const bool trapped = encounters >= mostEncounters;
    if (!trapped) resolveOverlaps();
    const Lookout::Next next = trapped ? Lookout::Next{left, motion_.after(left)} : lookout_.next(left, moment());
    motion_.run(next.after, next.places);
    at(next.encounter.kind == Encounter::Nothing ? to : elapsed_ + next.after);
    answer(next.encounter);
  }
  resolveOverlaps();
}

void PreciseStep::answer(Encounter encounter) {
  switch (encounter.kind) {
    case Encounter::Nothing:
      break;
    case Encounter::PlayerLands:
      land(encounter.which);
      break;
    case Encounter::CloneLands:
      state.players[encounter.which].cloneY = groundY;
      state.players[encounter.which].cloneVy = 0;
      break;
    case Encounter::Floor:
      bounceOffFloor(true);
      break;
    case Encounter::Wall:
      bounceOffWall(encounter.which);
      break;
    case Encounter::Ceiling:
      bounceOffCeiling();
      break;
    case Encounter::Roof:
      state.ballY = goalAreaY(state, defenderAt(state.ballX)) - 1e-6;
      state.ballVy = -state.ballVy;
      break;
    case Encounter::Head:
      meet(encounter.which, true);
      break;
    case Encounter::Keeper:
      meet(encounter.which, false);
      break;
    case Encounter::Bar:
      bounceOffBar(field.bar(encounter.which, ball()), justOutside * field.radius);
      state.crossbarContactAt = moment();
  }
}

void PreciseStep::land(int p) {
  PlayerState& player = state.players[p];
  player.y = groundY;
  player.vy = 0;
  if (player.jumpQueued && !isHelpless(player)) jump(p);
  player.jumpQueued = false;
}

void PreciseStep::meet(int p, bool head) {
  PlayerState& player = state.players[p];
  const Circle circle = circleOf(p, head);
  const Angle way = towards(ball(), circle.centre);
  pushOut(p, circle);
  bounceOff(p, way, head);
  thaw();
  if (head) {
    player.headContactAt = moment();
    touchBomb(p);
    event(EventKind::BallTouched, p, player.y != groundY ? touch::airborne : 0);
  } else {
    player.cloneContactAt = moment();
    event(EventKind::BallTouched, p, touch::clone);
  }
}

Circle PreciseStep::circleOf(int p, bool head) const {
  const PlayerState& player = state.players[p];
  return head ? field.head(p, {player.x, player.y}) : field.keeper(p, ball());
}

// A player or a goal that grows or is moved may suddenly overlap the ball.
void PreciseStep::resolveOverlaps() {
  for (int p : {0, 1}) {
    resolve({Encounter::Head, p});
    resolve({Encounter::Keeper, p});
  }
  for (int i = 0; field.nearBar(ball()) && i < barPoints(field.growth); ++i) resolve({Encounter::Bar, i});
  if (std::fabs(state.ballX) > field.wall) {
    const int p = state.ballX > 0 ? 1 : 0;
    state.ballX = Field::seen(1 - p, field.wall);
    if (Field::seen(1 - p, state.ballVx) > 0) bounceOffWall(p);
  }
  state.ballY = std::max(state.ballY, field.floor);
}

void PreciseStep::resolve(Encounter encounter) {
  if (!lookout_.meets(encounter, motion_.now())) return;
  if (!lookout_.isRepeated(encounter, moment())) return answer(encounter);
  if (encounter.kind == Encounter::Bar) return pushOffBar(field.bar(encounter.which, ball()));
  pushOut(encounter.which, circleOf(encounter.which, encounter.kind == Encounter::Head));
  thaw();
}

void PreciseStep::pushOut(int p, Circle circle) {
  const double radius = justOutside * mm::sqrt(circle.r2);
  const Vec out = outOf(circle.centre, p);
  const Vec to{circle.centre.x + out.x * radius, circle.centre.y + out.y * radius};
  place(slidOut(to, circle.centre, radius, out.x <= 0, field.floor, field.wall));
}

void PreciseStep::pushOffBar(Vec bar) {
  const Vec out = outOf(bar, defenderAt(state.ballX));
  const double radius = justOutside * field.radius;
  place({bar.x + out.x * radius, bar.y + out.y * radius});
  const double inwards = state.ballVx * out.x + state.ballVy * out.y;
  if (!(inwards < 0)) return;
  state.ballVx -= inwards * out.x;
  state.ballVy -= inwards * out.y;
}

// The direction from `centre` to the ball; or if the ball is right there, the one in which `side` attacks.
Vec PreciseStep::outOf(Vec centre, int side) const {
  const Vec way{state.ballX - centre.x, state.ballY - centre.y};
  const double length = speed(way);
  return length > 0 ? Vec{way.x / length, way.y / length} : Vec{Field::seen(side, 1), 0};
}

// Each player gives way by half. If one can't, the other makes up for it.
void PreciseStep::separate() {
  double& left = state.players[0].x;
  double& right = state.players[1].x;
  const double apart = (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * 0.5 * bodyWidth;
  const double dy = state.players[1].y - state.players[0].y;
  if (!(dy * dy < apart * apart)) return;
  const double gap = mm::sqrt(apart * apart - dy * dy);
  const double way = right - left < 0 ? -1 : 1;
  auto missing = [&] { return gap - std::fabs(right - left); };
  if (!(missing() > 0)) return;
  const double half = missing() * 0.5;
  left = field.holdInside(left - way * half);
  right = field.holdInside(right + way * half);
  if (!(missing() > roundingSlack)) return;
  if (field.atEdge(left)) {
    right = field.holdInside(right + way * missing());
  } else {
    left = field.holdInside(left - way * missing());
  }
}

void PreciseStep::jumpClones() {
  const Vec perStep{state.ballVx / units.vx, state.ballVy / units.vy};
  for (int p : {0, 1}) {
    PlayerState& player = state.players[p];
    if (hasClone(player) && field.keeperJumps(p, perStep)) player.cloneVy = cloneJumpSpeed;
  }
}

void PreciseStep::squeeze() {
  state.stuckTime = field.squeezed() ? state.stuckTime + dt : 0;
  if (state.stuckTime > longestSqueeze) release();
}

bool PreciseStep::spent(double& timer) const {
  if (!(timer > 0)) return false;
  timer -= dt;
  if (timer > roundingSlack) return false;
  timer = 0;
  return true;
}

void PreciseStep::runTimers(int p) {
  PlayerState& player = state.players[p];
  auto run = [&](double& timer, Item item) {
    if (spent(timer)) event(EventKind::EffectEnded, p, int(item));
  };
  run(player.frozenTime, Item::Freeze);
  run(player.sizeUpTime, Item::PlayerUp);
  run(player.invisibleTime, Item::Invisibility);
  run(player.reverseTime, Item::MoveReverse);
  if (spent(player.comaTime)) {
    player.damage = 0;
    event(EventKind::ComaEnded, p);
  }
  run(player.cloneTime, Item::Clone);
  if (spent(player.goalSizeTime)) {
    player.goalArea = rules.goalArea;
    event(EventKind::EffectEnded, p, int(Item::GoalLarge));
  }
  if (spent(player.penaltyDelay)) {
    player.penaltyDelay = -1;
    freeze(p, penaltySeconds);
    event(EventKind::WastingPenalty, p);
  }
  runKicks(p);
}

void PreciseStep::runKicks(int p) {
  PlayerState& player = state.players[p];
  auto lands = [&](double& left) {
    if (!(left > 0)) return false;
    left -= dt;
    if (left > 0) return false;
    left = -1;
    return true;
  };
  if (lands(player.swingLeft)) {
    if (isFrozen(player)) {
      chipIce(p);
    } else {
      hit(p, false);
    }
  }
  if (lands(player.kickHitLeft)) hit(p, true);
  if (player.hitCooldown > 0) player.hitCooldown -= dt;
  constexpr double healing = 0.12;
  if (player.damage > 0 && !isKnockedOut(player)) player.damage = std::max(player.damage - healing, 0.0);
  if (player.kickCooldown > 0) player.kickCooldown -= dt;
  if (player.kickCooldown < roundingSlack) player.kickCooldown = 0;
  tryKick(p);
}

}  // namespace

void advancePrecise(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events) {
  PreciseStep step(state, rules, inputs, events);
  while (due(state, until, preciseStepUs)) step.run();
}

}  // namespace match
