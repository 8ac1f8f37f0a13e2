// What goes on at the server right now: rooms that wait for a guest, and matches that can be watched.
#pragma once

#include "LiveMatchesBoard.h"
#include "core/Words.h"

class PopupBase;

void openLiveMatches();

// The tabs that the live matches share with the leaderboard, rightwards from `at`. The other one's screen takes the place of `popup`.
void addLiveTabs(PopupBase* popup, Node* in, bool liveActive, Vec2 at);
