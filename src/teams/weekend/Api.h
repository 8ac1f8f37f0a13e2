// The weekend's team matches. Each opener's caller may set `onClose`.
#pragma once

#include "Rewards.h"
#include "TeamMatchChest.h"
#include "teams/bags/Api.h"
#include "teams/service/MatchRecords.h"

class PopupBase;

PopupBase* openTeamMatches();           // with the page that the manager has fetched
void raiseTeamMatchesChatBadge(int n);  // nothing while that screen is closed
PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem> topFive);
PopupBase* openTeamMatchReport(TeamMatchReportStruct rows);
