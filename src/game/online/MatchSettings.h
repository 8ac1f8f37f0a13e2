#pragma once

// The settings of a match: crowds, goals, powers, clock and ball. A match server sends them; the device makes its own alike.

#include "core/Json.h"

struct Match;

Json localSettings(Match& match);  // also gives the computer its powers
void applySettings(Match& match);  // those of its context
float goalAreaOf(const Json& settings);
int supportersOf(Match& match, int side);
