#include "Field.h"

#include <algorithm>
#include <cmath>

namespace match {

Field::Field(const State& state, const Rules& rules)
    : width(rules.extraWidth),
      growth(ballGrowth(rules)),
      floor(growth - 60),
      wall(245 + width - growth),
      // Everyone adds these as floats in the normal step.
      ceiling((rules.precise ? double(rules.extraHeight) + 150 : rules.extraHeight + 150) - growth),
      radius(growth + 10),
      state_(state),
      rules_(rules),
      edges_{std::trunc(230 + width), std::trunc(190 + width)} {}

double Field::holdInside(double x) const { return x < -edge(0) ? -edge(0) : std::min(x, edge(1)); }

double Field::walk(int p) const {
  const PlayerState& player = state_.players[p];
  const double to = player.buttons & button::left ? -1 : player.buttons & button::right ? 1 : 0;
  return player.reverseTime > 0 ? -to : to;
}

Circle Field::head(int p, Vec feet) const {
  const double scale = exactScale(rules_, state_, p);
  const double r2 = scale * 900 * (state_.players[p].frozenTime > 0 ? 1.15 : 1);
  return {{feet.x, feet.y + (scale - 1) * 0.5 * 30}, grownReach(growth, r2)};
}

bool Field::kickReaches(int p) const {
  const Vec ball{state_.ballX, state_.ballY};
  const PlayerState& player = state_.players[p];
  const Vec centre = head(p, {player.x, player.y}).centre;
  const Circle foot{{centre.x, centre.y - 10}, grownReach(growth, exactScale(rules_, state_, p) * 2500)};
  return seen(p, ball.x) > seen(p, centre.x) && foot.holds(ball);
}

Circle Field::keeper(int p, Vec ball) const {
  const double scale = double(rules_.skills[p].scale) + (state_.players[p].cloneSizeUp ? 1.5 : 0);
  return {{-seen(p, 225 + width), ball.y - 15}, grownReach(growth, scale * 900)};
}

bool Field::keeperBlocks(int p, Vec ball) const {
  const PlayerState& player = state_.players[p];
  if (!(player.cloneTime > 0) || state_.phase != Phase::Play) return false;
  return ball.y < std::min(double(player.goalArea), 1.0) * 120 - 83 && keeper(p, ball).holds(ball);
}

bool Field::keeperJumps(int p, Vec perStep) const {
  const PlayerState& player = state_.players[p];
  if (!(player.goalArea > 0.5) || player.cloneY != groundY || player.cloneVy != 0) return false;
  const double line = seen(p, player.cloneX) + 20, height = state_.ballY + perStep.y * 4;
  return seen(p, state_.ballX + perStep.x * 8) < line && line < seen(p, state_.ballX) && -10 < height && height < 35;
}

Vec Field::bar(int point, Vec ball) const { return {barPointX(point, ball.x, growth, width), goalAreaY(state_, ball.x >= 0)}; }

bool Field::squeezed() const {
  const auto& [left, right] = state_.players;
  const double ball = state_.ballX;
  const bool between = (left.x < ball && ball < right.x) || (right.x < ball && ball < left.x);
  return between && state_.ballY < -20 && left.y < -40 && right.y < -40 &&
         distance2({left.x, left.y}, {right.x, right.y}) < (exactScale(rules_, state_, 0) + exactScale(rules_, state_, 1)) * 1800;
}

}  // namespace match
