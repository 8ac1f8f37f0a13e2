// The ranking of players by their fans.
#include "Api.h"
#include "Commands.h"
#include "RankingBoard.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"
#include "ui/popups/PopupBase.h"

namespace {

class PopupTaraftarNew : public OnlyPopup<PopupTaraftarNew> {
 public:
  void setUp(std::string focusId) { focusUserId = std::move(focusId); }

 private:
  void build() override {
    const DialogFrame frame = boardFrame(this, tr("Fan Leaderboard"));
    auto* headerNode = content()->add<Node>({.z = 95});
    addBoardHeadings(headerNode, {tr("Fans"), tr("Matches"), tr("Win Ratio"), tr("Period")}, 75_u);
    auto* board = addList<RankingBoard>(frame);
    addBoardSearch(frame, board);

    const Rect panel = frame.panel->box();
    auto* teams = addButton(content(), {.at = {0, panel.y}, .z = 105, .height = .17f * panel.h}, "button/green-150x50.png",
                            tr("Team Leaderboard"), [this] {
                              close();
                              showTeamLeaderboard(noTeamId, TeamListButton::playerLeaderboard);
                            });
    board->bottomOffset += teams->size().y / 2;  // so that the button doesn't cover the last row
    board->setDisabledSpaceFromBottom(teams->size().y / 2);
    board->start({command::fanBoard, command::fanRank, readFanLine}, focusUserId);
  }

  std::string focusUserId;
};

}  // namespace

PopupBase* openFanBoard(const std::string& focusUserId) { return openPopup<PopupTaraftarNew>(focusUserId); }
