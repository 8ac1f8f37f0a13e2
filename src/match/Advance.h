#pragma once

#include "State.h"

// How a match goes on
//
// `Rules` never change, `State` is all there is at one moment, `InputEvent`s are what the players press, and `Event`s tell what
// happened. `advance` turns a state into the next one. It reads no clock, and takes its random numbers from the state. So players
// and host who advance the same state see the same match, to the last bit.
//
// There are two kinds of steps, which play the same game:
// - the normal step (Advance.cpp), 1/60 s, moves everything once and then looks what touches;
// - the precise step (AdvancePrecise.cpp), 4 ms, goes from one encounter to the next, at the exact time of each: `Motion` knows how
//   everything moves, `Lookout` finds what meets first.
//
// Both do this, in their own order:
// 1. take the inputs whose time has come, from an `InputFeed`;
// 2. before the kick-off only count down;
// 3. move players, clones and ball, and let them bounce and kick;
// 4. run the timers: effects, time wasting, hits, bombs;
// 5. look for a goal, or wait after one for the next kick-off.
//
// Both share `Referee`, their base class, which has the rules of the game; `Field`, which knows where things end and who reaches what;
// and Contact.h, which has the plain formulas.
//
// Don't even reorder a sum: that changes its last bits, and soon the score, and then no older client or host can play along. The test
// LongMatch notices it. If you mean it, raise `format` in Wire.cpp.
//
// `MatchHost` advances the true state, and `MatchClient` predicts it. The match against the computer uses neither: it has a
// simulation of its own in game/local, and ARCHITECTURE.md says why.

namespace match {

// Plays on, step by step, as long as the next step ends by `until`. The same arguments give the same bits on every device.
// What happens is appended to `events`, unless it is null.
void advance(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events);

// The same for rules that are `precise`; `advance` calls it by itself.
void advancePrecise(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events);

}  // namespace match
