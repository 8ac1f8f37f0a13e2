#pragma once

// Counts a result for the daily missions, the achievements and this device's counters. The server books the rest.

struct Match;
struct MatchResult;

void creditMissions(Match& match, const MatchResult& result);
void creditCounters(const MatchResult& result, int mySide, bool againstRobot);  // not for private matches
