#pragma once

#include "Field.h"

namespace match {

// How everything moves in a precise step between two encounters. Its formulas give the places at any later moment directly. Times are
// seconds.
class Motion {
 public:
  Motion(State& state, const Rules& rules, const Field& field);
  static double ballGravity(const Rules& rules);

  struct Places {
    Vec ball, feet[2];
  };
  Places now() const;
  Places after(double t) const;
  double landing(int p) const;  // seconds until he lands; -1 if he doesn't fly
  double cloneLanding(int p) const;
  double weight(int p) const;  // the factor on his gravity

  void run(double t, const Places& to);  // `to` must be after(t)

 private:
  struct Jumper {
    double y, vy;
    bool flies() const { return y > groundY || vy > 0; }
    double landing(double gravity) const;
    Jumper after(double t, double gravity) const;
  };
  Jumper jumper(int p) const { return {state_.players[p].y, state_.players[p].vy}; }
  Jumper clone(int p) const { return {state_.players[p].cloneY, state_.players[p].cloneVy}; }
  double gravity(int p) const;
  Vec ballAfter(double t) const;
  Vec feetAfter(int p, double t) const;
  bool lies() const { return state_.ballY <= field_.floor && state_.ballVy <= 0; }

  State& state_;
  const Rules& rules_;
  const Field& field_;
  const double fall_, drag_;  // the ball's
};

}  // namespace match
