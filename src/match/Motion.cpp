#include "Motion.h"

#include <algorithm>

#include "Math.h"

namespace match {
namespace {
constexpr double cloneGravity = 1440;
}

Motion::Motion(State& state, const Rules& rules, const Field& field)
    : state_(state), rules_(rules), field_(field), fall_(ballGravity(rules)), drag_(rules.ballSpeed * 0.512567128528574) {}

double Motion::ballGravity(const Rules& rules) { return double(rules.ballSpeed) * (rules.ballSpeed * 292.6125) * rules.ballGravity; }

Motion::Places Motion::now() const {
  const auto& [left, right] = state_.players;
  return {{state_.ballX, state_.ballY}, {{left.x, left.y}, {right.x, right.y}}};
}

Motion::Places Motion::after(double t) const { return {ballAfter(t), {feetAfter(0, t), feetAfter(1, t)}}; }

double Motion::landing(int p) const { return state_.players[p].frozenTime > 0 ? -1 : jumper(p).landing(gravity(p)); }

double Motion::cloneLanding(int p) const { return state_.players[p].cloneTime > 0 ? clone(p).landing(cloneGravity) : -1; }

double Motion::weight(int p) const {
  const double f = (rules_.skills[p].jump - 1.0) * 0.5 + 1;
  return f * f;
}

void Motion::run(double t, const Places& to) {
  for (int p : {0, 1}) {
    PlayerState& player = state_.players[p];
    if (!(player.frozenTime > 0)) player.vy = jumper(p).after(t, gravity(p)).vy;
    player.x = to.feet[p].x, player.y = to.feet[p].y;
    if (!(player.cloneTime > 0)) continue;
    const double home = -Field::seen(p, 225 + field_.width);
    player.cloneX = (player.cloneX - home) * mm::expSmall(t * -13.388613078852588) + home;
    const Jumper next = clone(p).after(t, cloneGravity);
    player.cloneY = next.y, player.cloneVy = next.vy;
  }
  if (state_.ballFreezeTime > 0) return;
  const bool lying = lies();
  state_.ballX = to.ball.x, state_.ballY = to.ball.y;
  state_.ballVx *= mm::expSmall(-(t * drag_));
  state_.ballVy = lying ? 0 : state_.ballVy - t * fall_;
}

Vec Motion::ballAfter(double t) const {
  if (state_.ballFreezeTime > 0) return {state_.ballX, state_.ballY};
  const double k = t * drag_;
  double glide = 1 - k / 13;
  for (int n = 12; n > 1; --n) glide = 1 - (k * glide) / n;
  const double x = state_.ballX + (t * state_.ballVx) * glide;
  if (lies()) return {x, field_.floor};
  return {x, (t * state_.ballVy + state_.ballY) - ((fall_ * 0.5) * t) * t};
}

Vec Motion::feetAfter(int p, double t) const {
  const PlayerState& player = state_.players[p];
  if (player.frozenTime > 0) return {player.x, player.y};
  const double v = player.comaTime > 0 ? 0 : (field_.walk(p) * 150) * rules_.skills[p].move;
  return {field_.holdInside(player.x + t * v), jumper(p).after(t, gravity(p)).y};
}

double Motion::Jumper::landing(double gravity) const {
  return flies() ? std::max((vy + mm::sqrt(vy * vy + gravity * 2 * (y + 45))) / gravity, 0.0) : -1;
}

Motion::Jumper Motion::Jumper::after(double t, double gravity) const {
  if (!flies()) return *this;
  const Jumper to{(y + t * vy) - ((gravity * 0.5) * t) * t, vy - t * gravity};
  return to.y < groundY ? Jumper{groundY, 0} : to;
}

}  // namespace match
