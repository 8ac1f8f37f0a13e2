#include "PopupTeamMatchesList.h"

#include "MatchesTeamNode.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/lists/PagedList.h"
#include "ui/popups/Dialogs.h"

namespace {

PageOf<TeamMatchLeadersItem> standingsPage(const TeamMatchesLeaderBoard& board) { return {board.list, board.page, board.pages}; }

class TeamMatchesListScrollNode : public PagedList<TeamMatchLeadersItem> {
 public:
  int ownTeamId = noTeamId;

 private:
  bool own(const TeamMatchLeadersItem& team) const override { return team.teamId == ownTeamId; }
  bool same(const TeamMatchLeadersItem& a, const TeamMatchLeadersItem& b) const override { return a.teamId == b.teamId; }

  Node* row(Node* in, const TeamMatchLeadersItem& team, bool isOwn) override {
    auto* made = in->add<MatchesTeamNode>(viewWidth, team, LeaderLook{.ownTeam = isOwn, .listMode = true});
    made->pos({-made->background->box().w / 2, 0});
    made->opensDetails();
    return made;
  }

  void fetch(int page, std::function<void(PageOf<TeamMatchLeadersItem>)> done) override {
    TeamManager::getInstance()->fetchTeamMatchesLeaderBoard(
        alive, 0, page, [done](const TeamMatchesLeaderBoard& board) { done(standingsPage(board)); }, [done] { done({.ok = false}); });
  }
};

}  // namespace

void PopupTeamMatchesList::setUp(int ownTeamId, TeamMatchesLeaderBoard firstPage) {
  ownTeamId_ = ownTeamId;
  firstPage_ = std::move(firstPage);
}

void PopupTeamMatchesList::build() {
  const DialogFrame frame = listFrame(this, tr("Team Leaderboard"));
  const Rect title = frame.title->box();
  addText(content(), {.at = {title.right() + .03_h, title.center().y - .005_h}, .z = frame.title->z(), .anchor = engine::corner::left},
          "( " + tr("%s Teams", intFormat(firstPage_.count)) + " )", look(.04_h).within(.35f * frame.strip->box().w));
  auto* list = addList<TeamMatchesListScrollNode>(frame);
  list->ownTeamId = ownTeamId_;
  list->rowStep = .115_h;
  list->open(standingsPage(firstPage_));
}
