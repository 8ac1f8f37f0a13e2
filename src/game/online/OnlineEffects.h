#pragma once

// What is seen and heard of a match that the match client plays.

#include "match/State.h"

struct Match;

void onlineEvent(Match& match, const match::Event& event);
void onlineVisuals(Match& match, const match::State& state);  // starts and ends the visible effects of the powers
