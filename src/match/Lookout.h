#pragma once

#include "Motion.h"

namespace match {

// What can happen in the midst of a precise step.
struct Encounter {
  enum Kind { Nothing, PlayerLands, CloneLands, Floor, Wall, Ceiling, Roof, Head, Keeper, Bar };
  Kind kind = Nothing;
  int which = 0;  // the player, or the point of the crossbar
};

// Sees what happens next, and when.
class Lookout {
 public:
  struct Next {
    double after;  // seconds
    Motion::Places places;
    Encounter encounter = {};
  };
  Lookout(const State& state, const Field& field, const Motion& motion) : state_(state), field_(field), motion_(motion) {}

  Next next(double within, double now) const;
  bool meets(Encounter encounter, const Motion::Places& places) const;
  bool isRepeated(Encounter encounter, double now) const;  // it was touched too recently to count again

 private:
  Next landing(double within) const;  // without the places
  double locate(Encounter encounter, double before) const;

  const State& state_;
  const Field& field_;
  const Motion& motion_;
};

}  // namespace match
