#include "Api.h"

PopupBase* openTeamMatches() { return nullptr; }
void raiseTeamMatchesChatBadge(int) {}
PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem>) { return nullptr; }
PopupBase* openTeamMatchReport(TeamMatchReportStruct) { return nullptr; }
PopupBase* openTeamBags() { return nullptr; }
