#include <algorithm>
#include <cmath>

#include "Referee.h"

namespace match {
namespace {

constexpr int64_t stepLength = 4000;
constexpr double stepSeconds = 0.004;
constexpr double clear = 1.000000001;  // of a radius: just outside

// Everything moves along closed curves from one contact to the next.
class PreciseStep : Referee {
 public:
  PreciseStep(State& state, const Rules& rules, const Inputs& inputs, std::vector<Event>* events)
      : Referee(state, rules, events, stepSeconds, unitsOf(rules)),
        fall_(fallOf(rules)),
        drag_(rules.ballSpeed * 0.512567128528574),
        feed_(inputs, state.time) {}
  void run();

 private:
  enum Kind { Nothing, PlayerLands, CloneLands, Floor, Wall, Ceiling, Roof, Head, Keeper, Bar };
  struct Contact {
    Kind kind = Nothing;
    int i = 0;  // the player, or the point of the crossbar
  };
  // The first of two at the same instant is answered.
  static constexpr Contact lookedFor[] = {{Floor, 0},  {Wall, 0},   {Wall, 1}, {Ceiling, 0}, {Roof, 0}, {Head, 0}, {Head, 1},
                                          {Keeper, 0}, {Keeper, 1}, {Bar, 0},  {Bar, 1},     {Bar, 2},  {Bar, 3}};
  struct Next {
    double after;
    Contact contact = {};
  };
  struct Sight {
    Vec ball, feet[2];
  };
  struct Jumper {
    double y, vy;
  };

  static double fallOf(const Rules& rules) { return double(rules.ballSpeed) * (rules.ballSpeed * 292.6125) * rules.ballGravity; }
  static Units unitsOf(const Rules& rules) { return {rules.ballSpeed * 38.0869, rules.ballSpeed * 38.25, fallOf(rules) / 120}; }

  void play();
  bool playing() const { return state.phase == Phase::Play || state.phase == Phase::Pause; }
  void at(double elapsed);
  double moment() const { return double(state.time) * 1e-6 + elapsed_; }
  bool recent(double contactAt) const { return contactAt >= 0 && moment() - contactAt < 0.016666665666666667; }

  void apply(int p, const InputEvent& input);
  void pressJump(int p);
  void jump(int p);
  void tryKick(int p);

  void flow(double to);
  Next firstContact(double within) const;
  Next firstLanding(double within) const;
  bool skipped(Contact contact) const;
  double locate(Contact contact, double before) const;
  bool touches(Contact contact, const Sight& sight) const;
  bool touchesBar(int point, Vec ball) const;
  void answer(Contact contact);
  void land(int p);
  void meet(int p, bool head);

  Sight sight() const;
  Sight sightAfter(double t) const;
  Vec ballAfter(double t) const;
  bool lies() const { return state.ballY <= field.floor && state.ballVy <= 0; }
  Vec feetAfter(int p, double t) const;
  static Jumper fallen(Jumper from, double gravity, double t);
  double jumpFactor(int p) const { return (rules.skills[p].jump - 1.0) * 0.5 + 1; }
  double gravity(int p) const;
  double lift(int p) const;
  double ceiling() const { return double(rules.extraHeight) + 150 - field.growth; }
  void move(double t);

  void resolveOverlaps();
  void overlap(int p, bool head);
  void overlapBar(int point);
  Vec outOf(Vec centre, int side) const;
  void pushOut(int p, Circle circle);

  void separate();
  void jumpClones();
  void squeeze();
  void runTimers(int p);
  void runKicks(int p);
  bool spent(double& timer) const;

  const double fall_, drag_;  // the ball's, per second
  InputFeed feed_;
  double elapsed_ = 0;  // in this step
};

void PreciseStep::run() {
  if (state.phase != Phase::Over) play();
  state.time += stepLength;
}

void PreciseStep::play() {
  at(0);
  for (int p; const InputEvent* input = feed_.next(state.time + stepLength, p);) {
    flow(double(input->time - state.time) * 1e-6);
    apply(p, *input);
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
    burnFuse();
  } else if (ends(state.nextBombTime)) {
    armBomb(0);
  }

  if (state.phase == Phase::Pause) return pause();
  if (rules.timeWasting) watchWasting(0), watchWasting(1);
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
  if (!playing()) return;
  PlayerState& player = state.players[p];
  if (input.actions & button::jump && !(player.frozenTime > 0 || player.comaTime > 0)) pressJump(p);
  if (!pressKicks(p, input.actions)) return;
  if (player.swingLeft < 0 && player.kickHitLeft < 0) {
    const bool butt = input.actions & button::highKick && canHitEachOther(rules, state);
    (butt ? player.kickHitLeft : player.swingLeft) = butt ? 0.1 : 0.06666666666666667;
  }
  tryKick(p);
}

void PreciseStep::pressJump(int p) {
  PlayerState& player = state.players[p];
  if (player.y == -45 && player.vy == 0) {
    jump(p);
  } else if (player.vy < (lift(p) - 4) * 60) {
    player.jumpQueued = true;
  }
}

void PreciseStep::jump(int p) { state.players[p].vy = (rules.skills[p].jump * 6.0 + lift(p)) * 60; }

void PreciseStep::tryKick(int p) {
  const PlayerState& player = state.players[p];
  if ((player.kickHigh || player.kickLow) && !(player.kickCooldown > 1e-9) && !(player.frozenTime > 0)) kick(p, 0.08333333333333333);
}

void PreciseStep::flow(double to) {
  if (!(elapsed_ < to)) return;
  for (int contacts = 0; to - elapsed_ > 1e-12; ++contacts) {
    Next next{to - elapsed_};
    // So many at once are a ball that is trapped, and it may not hold up the match.
    if (contacts < 64) {
      resolveOverlaps();
      next = firstContact(to - elapsed_);
    }
    move(next.after);
    at(next.contact.kind == Nothing ? to : elapsed_ + next.after);
    answer(next.contact);
  }
  resolveOverlaps();
}

PreciseStep::Next PreciseStep::firstContact(double within) const {
  if (!playing()) return {within};
  const Sight current = sight();
  Next next = firstLanding(within);
  Sight then = sightAfter(next.after);
  for (const Contact contact : lookedFor) {
    if (!touches(contact, then) || touches(contact, current) || skipped(contact)) continue;
    const double after = locate(contact, next.after);
    if (next.contact.kind != Nothing && !(after < next.after)) continue;
    next = {after, contact};
    then = sightAfter(after);
  }
  return next;
}

PreciseStep::Next PreciseStep::firstLanding(double within) const {
  Next next{within};
  auto look = [&](double y, double vy, double gravity, Contact contact) {
    if (!(y > -45 || vy > 0)) return;
    const double after = std::max((vy + mm::sqrt(vy * vy + gravity * 2 * (y + 45))) / gravity, 0.0);
    if (after < next.after || (after == next.after && next.contact.kind == Nothing)) next = {after, contact};
  };
  for (int p : {0, 1}) {
    const PlayerState& player = state.players[p];
    if (!(player.frozenTime > 0)) look(player.y, player.vy, gravity(p), {PlayerLands, p});
    if (player.cloneTime > 0) look(player.cloneY, player.cloneVy, 1440, {CloneLands, p});
  }
  return next;
}

// What was touched just now isn't touched again so soon.
bool PreciseStep::skipped(Contact contact) const {
  switch (contact.kind) {
    case Head:
      return recent(state.players[contact.i].headContactAt);
    case Keeper:
      return recent(state.players[contact.i].cloneContactAt);
    case Bar:
      return recent(state.crossbarContactAt);
    default:
      return false;
  }
}

double PreciseStep::locate(Contact contact, double before) const {
  double apart = 0;
  for (int i = 0; i < 30; ++i) {
    const double middle = (apart + before) * 0.5;
    (touches(contact, sightAfter(middle)) ? before : apart) = middle;
  }
  return before;
}

bool PreciseStep::touches(Contact contact, const Sight& sight) const {
  const Vec b = sight.ball;
  switch (contact.kind) {
    case Floor:
      return b.y < field.floor;
    case Wall:
      return Field::seen(1 - contact.i, b.x) > field.wall;
    case Ceiling:
      return b.y > ceiling();
    case Roof: {
      const double top = goalAreaY(state, state.ballX >= 0);
      const bool inGoal = state.ballX > 210 + field.width || state.ballX < -210 - field.width;
      return inGoal && state.ballY < top && b.y >= top;
    }
    case Head:
      return field.head(contact.i, sight.feet[contact.i]).holds(b);
    case Keeper:
      return field.keeperBlocks(contact.i, b);
    default:
      return touchesBar(contact.i, b);
  }
}

bool PreciseStep::touchesBar(int point, Vec ball) const {
  return point < barPoints(field.growth) && field.nearBar(ball) && distance2(ball, field.bar(point, ball)) < field.radius * field.radius;
}

void PreciseStep::answer(Contact contact) {
  switch (contact.kind) {
    case Nothing:
      break;
    case PlayerLands:
      land(contact.i);
      break;
    case CloneLands:
      state.players[contact.i].cloneY = -45;
      state.players[contact.i].cloneVy = 0;
      break;
    case Floor:
      bounceOffFloor(true);
      break;
    case Wall:
      bounceOffWall(contact.i);
      break;
    case Ceiling:
      bounceOffCeiling(ceiling());
      break;
    case Roof:
      state.ballY = goalAreaY(state, state.ballX >= 0) - 1e-6;
      state.ballVy = -state.ballVy;
      break;
    case Head:
      meet(contact.i, true);
      break;
    case Keeper:
      meet(contact.i, false);
      break;
    case Bar:
      bounceOffBar(field.bar(contact.i, ball()), clear * field.radius);
      state.crossbarContactAt = moment();
  }
}

void PreciseStep::land(int p) {
  PlayerState& player = state.players[p];
  player.y = -45;
  player.vy = 0;
  if (player.jumpQueued && !(player.frozenTime > 0 || player.comaTime > 0)) jump(p);
  player.jumpQueued = false;
}

void PreciseStep::meet(int p, bool head) {
  PlayerState& player = state.players[p];
  const Circle circle = head ? field.head(p, {player.x, player.y}) : field.keeper(p, ball());
  const Angle way = towards(ball(), circle.centre);
  pushOut(p, circle);
  bounceOff(p, way, head);
  (head ? player.headContactAt : player.cloneContactAt) = moment();
  thaw();
  if (head) touchBomb(p);
  event(EventKind::BallTouched, p, !head ? touch::clone : player.y != -45 ? touch::airborne : 0);
}

PreciseStep::Sight PreciseStep::sight() const {
  const auto& [left, right] = state.players;
  return {ball(), {{left.x, left.y}, {right.x, right.y}}};
}

PreciseStep::Sight PreciseStep::sightAfter(double t) const { return {ballAfter(t), {feetAfter(0, t), feetAfter(1, t)}}; }

Vec PreciseStep::ballAfter(double t) const {
  if (state.ballFreezeTime > 0) return ball();
  const double k = t * drag_;
  double glide = 1 - k / 13;
  for (int n = 12; n > 1; --n) glide = 1 - (k * glide) / n;
  const double x = state.ballX + (t * state.ballVx) * glide;
  if (lies()) return {x, field.floor};
  return {x, (t * state.ballVy + state.ballY) - ((fall_ * 0.5) * t) * t};
}

Vec PreciseStep::feetAfter(int p, double t) const {
  const PlayerState& player = state.players[p];
  if (player.frozenTime > 0) return {player.x, player.y};
  const double v = player.comaTime > 0 ? 0 : (field.walk(p) * 150) * rules.skills[p].move;
  return {field.holdInside(player.x + t * v), fallen({player.y, player.vy}, gravity(p), t).y};
}

PreciseStep::Jumper PreciseStep::fallen(Jumper from, double gravity, double t) {
  if (!(from.y > -45 || from.vy > 0)) return from;
  const Jumper to{(from.y + t * from.vy) - ((gravity * 0.5) * t) * t, from.vy - t * gravity};
  return to.y < -45 ? Jumper{-45, 0} : to;
}

double PreciseStep::gravity(int p) const {
  const double f = jumpFactor(p);
  return (f * f) * 1440;
}

double PreciseStep::lift(int p) const {
  const double f = jumpFactor(p);
  return f * f * 0.2;
}

void PreciseStep::move(double t) {
  if (!playing()) return;
  for (int p : {0, 1}) {
    PlayerState& player = state.players[p];
    const Vec feet = feetAfter(p, t);
    if (!(player.frozenTime > 0)) player.vy = fallen({player.y, player.vy}, gravity(p), t).vy;
    player.x = feet.x, player.y = feet.y;
    if (!(player.cloneTime > 0)) continue;
    const double home = -Field::seen(p, 225 + field.width);
    player.cloneX = (player.cloneX - home) * mm::expSmall(t * -13.388613078852588) + home;
    const Jumper clone = fallen({player.cloneY, player.cloneVy}, 1440, t);
    player.cloneY = clone.y, player.cloneVy = clone.vy;
  }
  if (state.ballFreezeTime > 0) return;
  const bool lying = lies();
  place(ballAfter(t));
  state.ballVx *= mm::expSmall(-(t * drag_));
  state.ballVy = lying ? 0 : state.ballVy - t * fall_;
}

void PreciseStep::resolveOverlaps() {
  if (!playing()) return;
  for (int p : {0, 1}) {
    overlap(p, true);
    overlap(p, false);
  }
  for (int i = 0; i < barPoints(field.growth); ++i) {
    if (touchesBar(i, ball())) overlapBar(i);
  }
  if (std::fabs(state.ballX) > field.wall) {
    const int p = state.ballX > 0;
    state.ballX = Field::seen(1 - p, field.wall);
    if (Field::seen(1 - p, state.ballVx) > 0) bounceOffWall(p);
  }
  state.ballY = std::max(state.ballY, field.floor);
}

void PreciseStep::overlap(int p, bool head) {
  const PlayerState& player = state.players[p];
  const Circle circle = head ? field.head(p, {player.x, player.y}) : field.keeper(p, ball());
  if (head ? !circle.holds(ball()) : !field.keeperBlocks(p, ball())) return;
  if (!recent(head ? player.headContactAt : player.cloneContactAt)) return meet(p, head);
  pushOut(p, circle);
  thaw();
}

void PreciseStep::overlapBar(int point) {
  if (!recent(state.crossbarContactAt)) return answer({Bar, point});
  const Vec bar = field.bar(point, ball()), out = outOf(bar, state.ballX >= 0);
  place({bar.x + out.x * (clear * field.radius), bar.y + out.y * (clear * field.radius)});
  const double inwards = state.ballVx * out.x + state.ballVy * out.y;
  if (!(inwards < 0)) return;
  state.ballVx -= inwards * out.x;
  state.ballVy -= inwards * out.y;
}

// The way from there to the ball.
Vec PreciseStep::outOf(Vec centre, int side) const {
  const Vec way{state.ballX - centre.x, state.ballY - centre.y};
  const double length = speed(way);
  return length > 0 ? Vec{way.x / length, way.y / length} : Vec{Field::seen(side, 1), 0};
}

void PreciseStep::pushOut(int p, Circle circle) {
  const double radius = clear * mm::sqrt(circle.r2);
  const Vec out = outOf(circle.centre, p), to{circle.centre.x + out.x * radius, circle.centre.y + out.y * radius};
  place(slidOut(to, circle.centre, radius, out.x <= 0, field.floor, field.wall));
}

// Both give way by half. Where one can't, the other does it all.
void PreciseStep::separate() {
  double &left = state.players[0].x, &right = state.players[1].x;
  const double apart = (exactScale(rules, state, 0) + exactScale(rules, state, 1)) * 0.5 * 35, dy = state.players[1].y - state.players[0].y;
  if (!(dy * dy < apart * apart)) return;
  const double gap = mm::sqrt(apart * apart - dy * dy), way = right - left < 0 ? -1 : 1;
  auto missing = [&] { return gap - std::fabs(right - left); };
  if (!(missing() > 0)) return;
  const double half = missing() * 0.5;
  left = field.holdInside(left - way * half);
  right = field.holdInside(right + way * half);
  if (!(missing() > 1e-9)) return;
  if (field.atEdge(left)) {
    right = field.holdInside(right + way * missing());
  } else {
    left = field.holdInside(left - way * missing());
  }
}

void PreciseStep::jumpClones() {
  for (int p : {0, 1}) {
    PlayerState& player = state.players[p];
    if (player.cloneTime > 0 && field.keeperJumps(p, {state.ballVx / units.vx, state.ballVy / units.vy})) player.cloneVy = 372;
  }
}

void PreciseStep::squeeze() {
  state.stuckTime = field.squeezed() ? state.stuckTime + dt : 0;
  if (state.stuckTime > 0.016666666666666666) release();
}

bool PreciseStep::spent(double& timer) const {
  if (!(timer > 0)) return false;
  timer -= dt;
  if (timer > 1e-9) return false;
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
    freeze(p, 10);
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
    if (player.frozenTime > 0) {
      chipIce(p);
    } else {
      hit(p, false);
    }
  }
  if (lands(player.kickHitLeft)) hit(p, true);
  if (player.hitCooldown > 0) player.hitCooldown -= dt;
  if (player.damage > 0 && !(player.comaTime > 0)) player.damage = std::max(player.damage - 0.12, 0.0);
  if (player.kickCooldown > 0) player.kickCooldown -= dt;
  if (player.kickCooldown < 1e-9) player.kickCooldown = 0;
  tryKick(p);
}

}  // namespace

void advancePrecise(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events) {
  PreciseStep step(state, rules, inputs, events);
  while (due(state, until, stepLength)) step.run();
}

}  // namespace match
