// What each member has played in a day, in the order of the wall's message.
#include "Api.h"
#include "MemberTable.h"
#include "core/UserSettings.h"
#include "social/boards/Api.h"
#include "ui/Make.h"

PopupBase* openDailyReport(std::vector<UserDayInfo> rows) {
  std::vector<MemberLine> lines;
  for (const UserDayInfo& day : rows) {
    const int fans = day.gainedSupporterCount;
    MemberLine& line = lines.emplace_back(MemberLine{day.userId, day.userName, day.style, {}});
    line.cells = {{intFormat(day.matchCount)},
                  {intFormat(day.winCount)},
                  {intFormat(day.loseCount)},
                  {(fans > 0 ? "+" : "") + intFormat(fans), outcomeColor(fans, 0)}};
    if (day.userId == UserSettings::getInstance()->getUserID())
      for (MemberLine::Cell& cell : line.cells) cell.color = ink::own;
  }
  return openMemberTable(tr("Daily Report"), {tr("Matches"), tr("Wins"), tr("Loses"), tr("Fans")}, std::move(lines));
}
