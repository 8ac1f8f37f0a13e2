// The rankings. Each screen fetches its own data; the caller may set `onClose`.
#pragma once

#include "core/Words.h"

class PopupBase;

PopupBase* openLeaderboard(const std::string& season = "current", const std::string& focusUserId = {});  // or "last"
PopupBase* openLeaderboardAsTab();  // as a tab beside the live matches: opens without animation or sound
PopupBase* openFanBoard(const std::string& focusUserId = {});
PopupBase* openChampions();
PopupBase* openMatchHistory(const std::string& userId, const std::string& userName);

Color outcomeColor(int scored, int conceded);  // green for a win, red for a loss, yellow for a draw
