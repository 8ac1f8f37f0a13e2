// How a resident plays: he stays behind the ball, jumps for it and kicks.
#pragma once

#include "match/State.h"

namespace standin {
match::InputEvent nextMove(const match::State& state, const match::Rules& rules, int player);  // the caller sets its time and number
}
