#pragma once

#include "Contact.h"
#include "State.h"

namespace match {

struct Circle {
  Vec centre;
  double r2 = 0;
  bool holds(Vec ball) const { return distance2(ball, centre) < r2; }
};

// The geometry of a match: where things end, and who reaches what. It changes nothing.
class Field {
 public:
  Field(const State& state, const Rules& rules);

  // x as player p sees it, who always attacks to the right.
  static double seen(int p, double x) { return p == 0 ? x : -x; }
  double holdInside(double x) const;
  bool atEdge(double x) const { return x == -edge(0) || x == edge(1); }

  double walk(int p) const;  // -1, 0 or 1
  Circle head(int p, Vec feet) const;
  bool kickReaches(int p) const;
  Circle keeper(int p, Vec ball) const;  // where a clone meets the ball
  bool keeperBlocks(int p, Vec ball) const;
  bool keeperJumps(int p, Vec perStep) const;  // with the ball's speed per normal step
  bool nearBar(Vec ball) const;
  bool inGoal(double x) const;  // whether x is behind the front of a goal, at any height
  Vec bar(int point, Vec ball) const;
  bool squeezed() const;  // the ball, between the players

  const double width, growth;  // what is added on each side, and to the ball's radius
  const double floor, wall, ceiling, radius;

 private:
  double edge(int p) const;  // how far anyone may walk towards his goal
  const State& state_;
  const Rules& rules_;
  const double openEdge_, keptEdge_;  // without and with a clone in the goal
};

}  // namespace match
