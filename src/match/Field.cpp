#include "Field.h"

#include <algorithm>
#include <cmath>

#include "Conditions.h"
#include "Measures.h"

namespace match {
namespace {

// Of a player with a scale of 1. The squares of the radii grow with it.
constexpr double headRadius = 30;
constexpr double headRadius2 = headRadius * headRadius;
constexpr double kickRadius2 = 50 * 50;
constexpr double squeezeDistance2 = 60 * 60;
constexpr double iceGain = 1.15;

double ceilingOf(const Rules& rules) {
  if (rules.precise) return double(rules.extraHeight) + ceilingY;
  return rules.extraHeight + ceilingY;  // everyone adds these as floats in the normal step
}

}  // namespace

Field::Field(const State& state, const Rules& rules)
    : width(rules.extraWidth),
      growth(ballGrowth(rules)),
      floor(growth + floorY),
      wall(wallX + width - growth),
      ceiling(ceilingOf(rules) - growth),
      radius(growth + usualBallRadius),
      state_(state),
      rules_(rules),
      openEdge_(std::trunc(openEdgeX + width)),
      keptEdge_(std::trunc(keptEdgeX + width)) {}

double Field::edge(int p) const { return hasClone(state_.players[p]) ? keptEdge_ : openEdge_; }

double Field::holdInside(double x) const { return x < -edge(0) ? -edge(0) : std::min(x, edge(1)); }

double Field::walk(int p) const {
  const PlayerState& player = state_.players[p];
  double to = 0;
  if (player.buttons & button::left) {
    to = -1;
  } else if (player.buttons & button::right) {
    to = 1;
  }
  return player.reverseTime > 0 ? -to : to;
}

Circle Field::head(int p, Vec feet) const {
  const double scale = exactScale(rules_, state_, p);
  const double r2 = scale * headRadius2 * (isFrozen(state_.players[p]) ? iceGain : 1);
  const double raised = (scale - 1) * 0.5 * headRadius;
  return {{feet.x, feet.y + raised}, grownReach(growth, r2)};
}

bool Field::kickReaches(int p) const {
  const Vec ball{state_.ballX, state_.ballY};
  const PlayerState& player = state_.players[p];
  const Vec centre = head(p, {player.x, player.y}).centre;
  constexpr double footBelow = 10;
  const Circle foot{{centre.x, centre.y - footBelow}, grownReach(growth, exactScale(rules_, state_, p) * kickRadius2)};
  return seen(p, ball.x) > seen(p, centre.x) && foot.holds(ball);
}

Circle Field::keeper(int p, Vec ball) const {
  const double scale = double(rules_.skills[p].scale) + (state_.players[p].cloneSizeUp ? sizeUpGain : 0);
  constexpr double belowBall = 15;  // so that it always bounces upwards
  return {{-seen(p, keeperX + width), ball.y - belowBall}, grownReach(growth, scale * headRadius2)};
}

bool Field::keeperBlocks(int p, Vec ball) const {
  const PlayerState& player = state_.players[p];
  if (!hasClone(player) || state_.phase != Phase::Play) return false;
  const double reach = barHeight(std::min(double(player.goalArea), 1.0));  // he doesn't grow with his goal
  return ball.y < reach && keeper(p, ball).holds(ball);
}

bool Field::keeperJumps(int p, Vec perStep) const {
  const PlayerState& player = state_.players[p];
  if (!(player.goalArea > 0.5) || player.cloneY != groundY || player.cloneVy != 0) return false;
  const double line = seen(p, player.cloneX) + 20;
  const double xSoon = state_.ballX + perStep.x * 8;
  const double ySoon = state_.ballY + perStep.y * 4;
  const bool crosses = seen(p, xSoon) < line && line < seen(p, state_.ballX);
  const bool comesHigh = -10 < ySoon && ySoon < 35;
  return crosses && comesHigh;
}

bool Field::nearBar(Vec ball) const { return ball.y < nearBarY && (ball.x < -nearBarX - width || ball.x > nearBarX + width); }

bool Field::inGoal(double x) const { return x > barFrontX + width || x < -barFrontX - width; }

Vec Field::bar(int point, Vec ball) const { return {barPointX(point, ball.x, growth, width), goalAreaY(state_, defenderAt(ball.x))}; }

bool Field::squeezed() const {
  const auto& [left, right] = state_.players;
  const double ball = state_.ballX;
  const bool between = (left.x < ball && ball < right.x) || (right.x < ball && ball < left.x);
  const bool allLow = state_.ballY < -20 && left.y < -40 && right.y < -40;
  if (!between || !allLow) return false;
  const double scales = exactScale(rules_, state_, 0) + exactScale(rules_, state_, 1);
  return distance2({left.x, left.y}, {right.x, right.y}) < scales * (squeezeDistance2 / 2);
}

}  // namespace match
