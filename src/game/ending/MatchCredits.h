#pragma once

// What a result counts for beside the server's books: daily missions, achievements, and this device's counters.

struct Match;
struct MatchResult;

void creditMissions(Match& match, const MatchResult& result);
void creditCounters(const MatchResult& result, int mySide, bool againstRobot);  // not for private matches
