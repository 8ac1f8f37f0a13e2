// The screens for finding, founding and running a team. Each opener's caller may set `onClose`.
#pragma once

#include "core/Words.h"
#include "teams/service/Records.h"

class PopupBase;

enum class TeamListButton {  // at the foot of the leaderboard
  none = 1,
  playerLeaderboard,
  goToTop,  // when it opens far down
};

// Fetches behind the overlay, and opens around that team, or for `noTeamId` at the top.
void showTeamLeaderboard(int focusTeamId, TeamListButton button);

PopupBase* openTeamEntry();
void closeTeamEntry();
PopupBase* openTeamSheet(const TeamWithMembers& team, const std::string& highlightUserId = {});
PopupBase* openTeamMembers(const TeamWithMembers& ownTeam);
PopupBase* openJoinRequests(std::vector<TeamMember> applicants);
PopupBase* openTeamSettings();
PopupBase* openDailyReport(std::vector<UserDayInfo> rows);
