#include "Api.h"
#include "ui/DialogSimpleAlert.h"

void showTeamLeaderboard(int, TeamListButton) {}
PopupBase* openTeamEntry() { return DialogSimpleAlert::show(tr("Info"), tr("Coming Soon")); }
void closeTeamEntry() {}
PopupBase* openTeamSheet(const TeamWithMembers&, const std::string&) { return openTeamEntry(); }
PopupBase* openTeamMembers(const TeamWithMembers&) { return openTeamEntry(); }
PopupBase* openJoinRequests(std::vector<TeamMember>) { return openTeamEntry(); }
PopupBase* openTeamSettings() { return openTeamEntry(); }
PopupBase* openDailyReport(std::vector<UserDayInfo>) { return openTeamEntry(); }
