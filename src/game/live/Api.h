// What goes on at the server right now: rooms that wait for a guest, and matches that can be watched.
#pragma once

#include "LiveMatchesBoard.h"
#include "core/Words.h"

class PopupBase;

void openLiveMatches();

// The tabs "Live Matches" and "Leaderboard"; `at` is their left end. Tapping the other tab opens its screen in place of `popup`.
void addLiveTabs(PopupBase* popup, Node* in, bool liveActive, Vec2 at);
