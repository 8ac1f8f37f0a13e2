#include "PopupTeamMatchReport.h"

#include "Api.h"
#include "core/UserSettings.h"
#include "game/Api.h"
#include "social/Api.h"
#include "teams/screens/TeamFrame.h"
#include "ui/Make.h"
#include "ui/PagedList.h"
#include "ui/Rows.h"

namespace {

struct ReportLine {
  int rank;
  TeamMatchReportUserInfo member;
};

class TeamMatchReportScrollNode : public PagedList<ReportLine> {
 public:
  void addItems(const TeamMatchReportStruct& members) {
    PageOf<ReportLine> all;
    for (const auto& member : members) all.rows.push_back({int(all.rows.size()) + 1, member});
    open(std::move(all));
  }

 private:
  Node* row(Node* in, const ReportLine& line, bool) override {
    enum { wins, losses, points, gold };
    const TeamMatchReportUserInfo& member = line.member;
    auto* made = addBoardRow(
        in, member.userName,
        {intFormat(member.winCount), intFormat(member.loseCount), intFormat(member.gainedPointCount), intFormat(member.gainedGoldCount)},
        [id = member.userId] { showUserProfile(id); });
    made->setRank(line.rank);
    recolor(made->cellLabels[points], {87, 179, 255});
    recolor(made->cellLabels[gold], ink::gold);
    if (member.userId == UserSettings::getInstance()->getUserID())
      for (Label* label : {made->rankLabel, made->nameLabel}) recolor(label, ink::own);
    addHeadFigure(made, &member.style, made->headHeight, made->headAt);
    return made;
  }
  void fetch(int, std::function<void(PageOf<ReportLine>)>) override {}  // there is only the one page
};

}  // namespace

void PopupTeamMatchReport::build() {
  const DialogFrame frame = reportFrame(this, tr("Team Match Report"));
  frame.title->pos({0, frame.panel->box().top() - .075_h});
  addBoardHeadings(content()->add<Node>({.z = frame.title->z()}), {tr("Wins"), tr("Loses"), tr("Points"), tr("Gold")});
  addList<TeamMatchReportScrollNode>(frame)->addItems(userData);
}

PopupBase* openTeamMatchReport(TeamMatchReportStruct rows) { return openPopup<PopupTeamMatchReport>(std::move(rows)); }
