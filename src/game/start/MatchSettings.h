#pragma once

// The settings of a match: crowds, goals, powers, clock and ball. A match server sends them; the device makes its own alike.

#include "core/Json.h"

struct Match;
struct MatchContext;
struct StadiumSide;

Json localSettings(Match& match);                // also gives the computer its powers
void applySettings(Match& match);                // those of its context
int ballKindOf(const MatchContext& context);     // the golden one is for bonus matches, unless a player asked for it
StadiumSide boughtDecoration(std::string name);  // the user's
void addOwnTeam(StadiumSide& half);              // if the user has one
float goalAreaOf(const Json& settings);
int supportersOf(Match& match, int side);
