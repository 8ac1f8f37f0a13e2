#pragma once

struct Match;

void timeUp(Match& match);  // the clock of a match on the device has run out: a golden goal follows, or the end
