#pragma once

#include "State.h"

namespace match {

// Plays on, a step at a time, while the next one ends by `until`. The same arguments give the same bits on every device.
// What happens is appended to `events`, unless it is null.
void advance(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events);

// The same for rules that are `precise`; `advance` calls it by itself.
void advancePrecise(State& state, const Rules& rules, const Inputs& inputs, int64_t until, std::vector<Event>* events);

}  // namespace match
