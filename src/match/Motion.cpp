#include "Motion.h"

#include <algorithm>

#include "Conditions.h"
#include "Math.h"
#include "Measures.h"

namespace match {
namespace {

// The rates of the normal step, converted to seconds.
constexpr double jumperGravity = 1440;
constexpr double usualBallGravity = 292.6125;
constexpr double usualBallDrag = 0.512567128528574;
constexpr double cloneHoming = 13.388613078852588;

// The share of its way that drag leaves to a ball: (1 - e^-loss) / loss, as a series.
double glide(double loss) {
  constexpr int terms = 13;
  double share = 1;
  for (int n = terms; n > 1; --n) share = 1 - (loss * share) / n;
  return share;
}

}  // namespace

Motion::Motion(State& state, const Rules& rules, const Field& field)
    : state_(state), rules_(rules), field_(field), fall_(ballGravity(rules)), drag_(rules.ballSpeed * usualBallDrag) {}

double Motion::ballGravity(const Rules& rules) {
  return double(rules.ballSpeed) * (rules.ballSpeed * usualBallGravity) * rules.ballGravity;
}

Motion::Places Motion::now() const {
  const auto& [left, right] = state_.players;
  return {{state_.ballX, state_.ballY}, {{left.x, left.y}, {right.x, right.y}}};
}

Motion::Places Motion::after(double t) const { return {ballAfter(t), {feetAfter(0, t), feetAfter(1, t)}}; }

double Motion::landing(int p) const { return isFrozen(state_.players[p]) ? -1 : jumper(p).landing(gravity(p)); }

double Motion::cloneLanding(int p) const { return hasClone(state_.players[p]) ? clone(p).landing(jumperGravity) : -1; }

double Motion::weight(int p) const { return weightOf(rules_.skills[p].jump); }

double Motion::gravity(int p) const { return weight(p) * jumperGravity; }

void Motion::run(double t, const Places& to) {
  for (int p : {0, 1}) {
    PlayerState& player = state_.players[p];
    if (!isFrozen(player)) player.vy = jumper(p).after(t, gravity(p)).vy;
    player.x = to.feet[p].x;
    player.y = to.feet[p].y;
    if (!hasClone(player)) continue;
    const double home = -Field::seen(p, keeperX + field_.width);
    player.cloneX = (player.cloneX - home) * mm::expSmall(t * -cloneHoming) + home;
    const Jumper next = clone(p).after(t, jumperGravity);
    player.cloneY = next.y;
    player.cloneVy = next.vy;
  }
  if (isBallFrozen(state_)) return;
  const bool lying = lies();
  state_.ballX = to.ball.x;
  state_.ballY = to.ball.y;
  state_.ballVx *= mm::expSmall(-(t * drag_));
  state_.ballVy = lying ? 0 : state_.ballVy - t * fall_;
}

Vec Motion::ballAfter(double t) const {
  if (isBallFrozen(state_)) return {state_.ballX, state_.ballY};
  const double x = state_.ballX + (t * state_.ballVx) * glide(t * drag_);
  if (lies()) return {x, field_.floor};
  return {x, (t * state_.ballVy + state_.ballY) - ((fall_ * 0.5) * t) * t};
}

Vec Motion::feetAfter(int p, double t) const {
  const PlayerState& player = state_.players[p];
  if (isFrozen(player)) return {player.x, player.y};
  constexpr double walkPerSecond = walkSpeed * stepsPerSecond;
  const double vx = isKnockedOut(player) ? 0 : (field_.walk(p) * walkPerSecond) * rules_.skills[p].move;
  return {field_.holdInside(player.x + t * vx), jumper(p).after(t, gravity(p)).y};
}

double Motion::Jumper::landing(double gravity) const {
  if (!flies()) return -1;
  const double landingSpeed = mm::sqrt(vy * vy + gravity * 2 * (y - groundY));
  return std::max((vy + landingSpeed) / gravity, 0.0);
}

Motion::Jumper Motion::Jumper::after(double t, double gravity) const {
  if (!flies()) return *this;
  const Jumper to{(y + t * vy) - ((gravity * 0.5) * t) * t, vy - t * gravity};
  return to.y < groundY ? Jumper{groundY, 0} : to;
}

}  // namespace match
