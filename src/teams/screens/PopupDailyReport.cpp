// The table of what each member has played in a day, in the order of the wall's message.
#include "Api.h"
#include "TeamFrame.h"
#include "core/UserSettings.h"
#include "game/Api.h"
#include "social/Api.h"
#include "ui/Make.h"
#include "ui/PagedList.h"
#include "ui/Rows.h"

namespace {

struct DayLine {
  int rank;
  UserDayInfo day;
};

class DailyReportScrollNode : public PagedList<DayLine> {
  Node* row(Node* in, const DayLine& line, bool) override {
    const UserDayInfo& day = line.day;
    const int fans = day.gainedSupporterCount;
    const std::vector<std::string> cells{intFormat(day.matchCount), intFormat(day.winCount), intFormat(day.loseCount),
                                         (fans > 0 ? "+" : "") + intFormat(fans)};
    BoardRow* made = addBoardRow(in, day.userName, cells, [id = day.userId] { showUserProfile(id); });
    made->setRank(line.rank);
    addHeadFigure(made, &day.style, made->headHeight, made->headAt);
    recolor(made->cellLabels.back(), outcomeColor(fans, 0));
    if (day.userId == UserSettings::getInstance()->getUserID()) made->highlight();
    return made;
  }
  void fetch(int, std::function<void(PageOf<DayLine>)>) override {}  // it has one page
};

class PopupDailyReport : public OnlyPopup<PopupDailyReport> {
 public:
  void setUp(std::vector<UserDayInfo> days) {
    for (UserDayInfo& day : days) lines_.push_back({int(lines_.size()) + 1, std::move(day)});
  }

 private:
  void build() override {
    const DialogFrame frame = reportFrame(this, tr("Daily Report"));
    addBoardHeadings(content()->add<Node>({.z = 95}), {tr("Matches"), tr("Wins"), tr("Loses"), tr("Fans")});
    addList<DailyReportScrollNode>(frame)->open({lines_});
  }

  std::vector<DayLine> lines_;
};

}  // namespace

PopupBase* openDailyReport(std::vector<UserDayInfo> rows) { return openPopup<PopupDailyReport>(std::move(rows)); }
