// What each member has done for the team this weekend.
#include "Api.h"
#include "teams/screens/MemberTable.h"
#include "ui/Make.h"

PopupBase* openTeamMatchReport(TeamMatchReportStruct rows) {
  std::vector<MemberLine> lines;
  for (const TeamMatchReportUserInfo& member : rows)
    lines.push_back({member.userId,
                     member.userName,
                     member.style,
                     {{intFormat(member.winCount)},
                      {intFormat(member.loseCount)},
                      {intFormat(member.gainedPointCount), Color{87, 179, 255}},
                      {intFormat(member.gainedGoldCount), ink::gold}}});
  return openMemberTable(tr("Team Match Report"), {tr("Wins"), tr("Loses"), tr("Points"), tr("Gold")}, std::move(lines));
}
