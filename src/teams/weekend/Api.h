// The weekend's team matches. Each opener's caller may set `onClose`.
#pragma once

#include "Rewards.h"
#include "TeamMatchChest.h"
#include "teams/bags/Api.h"
#include "teams/service/MatchRecords.h"

class PopupBase;

PopupBase* openTeamMatches();           // shows the data that `TeamManager` fetched last
void raiseTeamMatchesChatBadge(int n);  // does nothing while that screen is closed
PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem> topFive);
PopupBase* openTeamMatchReport(TeamMatchReportStruct rows);
