#include "Lookout.h"

#include "Conditions.h"

namespace match {
namespace {

// Of simultaneous encounters a landing goes first, then the one that is listed first here.
constexpr Encounter lookedFor[] = {{Encounter::Floor, 0},  {Encounter::Wall, 0}, {Encounter::Wall, 1}, {Encounter::Ceiling, 0},
                                   {Encounter::Roof, 0},   {Encounter::Head, 0}, {Encounter::Head, 1}, {Encounter::Keeper, 0},
                                   {Encounter::Keeper, 1}, {Encounter::Bar, 0},  {Encounter::Bar, 1},  {Encounter::Bar, 2},
                                   {Encounter::Bar, 3}};

constexpr int halvings = 30;                             // of the interval that is searched for an encounter
constexpr double repeatedWithin = 0.016666665666666667;  // just under a normal step, after which the ball may touch the same thing again

// When the ball last touched this. Negative if it never has, and for floor, walls and the like, which it may touch again at once.
double lastContact(const State& state, Encounter encounter) {
  switch (encounter.kind) {
    case Encounter::Head:
      return state.players[encounter.which].headContactAt;
    case Encounter::Keeper:
      return state.players[encounter.which].cloneContactAt;
    case Encounter::Bar:
      return state.crossbarContactAt;
    default:
      return -1;
  }
}

}  // namespace

Lookout::Next Lookout::next(double within, double now) const {
  const Motion::Places current = motion_.now();
  Next next = landing(within);
  next.places = motion_.after(next.after);
  for (const Encounter encounter : lookedFor) {
    if (!meets(encounter, next.places) || meets(encounter, current) || isRepeated(encounter, now)) continue;
    const double after = locate(encounter, next.after);
    if (next.encounter.kind != Encounter::Nothing && !(after < next.after)) continue;
    next = {after, motion_.after(after), encounter};
  }
  return next;
}

Lookout::Next Lookout::landing(double within) const {
  Next next{within, {}};
  auto look = [&](double after, Encounter encounter) {
    if (after < 0) return;
    const bool isFirst = next.encounter.kind == Encounter::Nothing;
    if (after < next.after || (isFirst && after == next.after)) next = {after, {}, encounter};
  };
  for (int p : {0, 1}) {
    look(motion_.landing(p), {Encounter::PlayerLands, p});
    look(motion_.cloneLanding(p), {Encounter::CloneLands, p});
  }
  return next;
}

double Lookout::locate(Encounter encounter, double before) const {
  double apart = 0;
  for (int i = 0; i < halvings; ++i) {
    const double middle = (apart + before) * 0.5;
    if (meets(encounter, motion_.after(middle))) {
      before = middle;
    } else {
      apart = middle;
    }
  }
  return before;
}

bool Lookout::meets(Encounter encounter, const Motion::Places& places) const {
  const Vec ball = places.ball;
  const int which = encounter.which;
  switch (encounter.kind) {
    case Encounter::Floor:
      return ball.y < field_.floor;
    case Encounter::Wall:
      return Field::seen(1 - which, ball.x) > field_.wall;
    case Encounter::Ceiling:
      return ball.y > field_.ceiling;
    case Encounter::Roof: {
      const double top = goalAreaY(state_, defenderAt(state_.ballX));
      return field_.inGoal(state_.ballX) && state_.ballY < top && ball.y >= top;
    }
    case Encounter::Head:
      return field_.head(which, places.feet[which]).holds(ball);
    case Encounter::Keeper:
      return field_.keeperBlocks(which, ball);
    case Encounter::Bar:
      if (!field_.nearBar(ball) || which >= barPoints(field_.growth)) return false;
      return distance2(ball, field_.bar(which, ball)) < field_.radius * field_.radius;
    default:
      return false;
  }
}

bool Lookout::isRepeated(Encounter encounter, double now) const {
  const double last = lastContact(state_, encounter);
  return last >= 0 && now - last < repeatedWithin;
}

}  // namespace match
