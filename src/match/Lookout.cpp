#include "Lookout.h"

namespace match {
namespace {

// At the same instant a landing comes first, then what stands first here.
constexpr Encounter lookedFor[] = {{Encounter::Floor, 0},  {Encounter::Wall, 0}, {Encounter::Wall, 1}, {Encounter::Ceiling, 0},
                                   {Encounter::Roof, 0},   {Encounter::Head, 0}, {Encounter::Head, 1}, {Encounter::Keeper, 0},
                                   {Encounter::Keeper, 1}, {Encounter::Bar, 0},  {Encounter::Bar, 1},  {Encounter::Bar, 2},
                                   {Encounter::Bar, 3}};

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
    if (after < next.after || (after == next.after && next.encounter.kind == Encounter::Nothing)) next = {after, {}, encounter};
  };
  for (int p : {0, 1}) {
    look(motion_.landing(p), {Encounter::PlayerLands, p});
    look(motion_.cloneLanding(p), {Encounter::CloneLands, p});
  }
  return next;
}

double Lookout::locate(Encounter encounter, double before) const {
  double apart = 0;
  for (int i = 0; i < 30; ++i) {
    const double middle = (apart + before) * 0.5;
    (meets(encounter, motion_.after(middle)) ? before : apart) = middle;
  }
  return before;
}

bool Lookout::meets(Encounter encounter, const Motion::Places& places) const {
  const Vec ball = places.ball;
  const int i = encounter.i;
  switch (encounter.kind) {
    case Encounter::Floor:
      return ball.y < field_.floor;
    case Encounter::Wall:
      return Field::seen(1 - i, ball.x) > field_.wall;
    case Encounter::Ceiling:
      return ball.y > field_.ceiling;
    case Encounter::Roof: {
      const double top = goalAreaY(state_, state_.ballX >= 0);
      return field_.inGoal(state_.ballX) && state_.ballY < top && ball.y >= top;
    }
    case Encounter::Head:
      return field_.head(i, places.feet[i]).holds(ball);
    case Encounter::Keeper:
      return field_.keeperBlocks(i, ball);
    case Encounter::Bar:
      return field_.nearBar(ball) && i < barPoints(field_.growth) && distance2(ball, field_.bar(i, ball)) < field_.radius * field_.radius;
    default:
      return false;
  }
}

bool Lookout::isRepeated(Encounter encounter, double now) const {
  const PlayerState& player = state_.players[encounter.i & 1];
  const double last = encounter.kind == Encounter::Head     ? player.headContactAt
                      : encounter.kind == Encounter::Keeper ? player.cloneContactAt
                      : encounter.kind == Encounter::Bar    ? state_.crossbarContactAt
                                                            : -1;
  return last >= 0 && now - last < 0.016666665666666667;
}

}  // namespace match
