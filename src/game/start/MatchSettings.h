#pragma once

// The settings of a match: crowds, goals, powers, clock and ball. They come from the match server, or from `localSettings`.

#include "core/Json.h"

struct Match;
struct MatchContext;
struct StadiumSide;

Json localSettings(Match& match);                // also gives the computer its powers
void applySettings(Match& match);                // those in `match.context`
int ballKindOf(const MatchContext& context);     // golden only in bonus matches, players' rooms and custom cup matches
StadiumSide boughtDecoration(std::string name);  // the user's
void addOwnTeam(StadiumSide& half);              // if the user has one
float goalAreaOf(const Json& settings);
int supportersOf(Match& match, int side);
