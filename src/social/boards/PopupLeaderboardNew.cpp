// The season's ranking, or that of the season before.
#include "Api.h"
#include "Commands.h"
#include "RankingBoard.h"
#include "core/Delegate.h"
#include "core/LocalizationManager.h"
#include "game/live/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"
#include "ui/popups/PopupBase.h"

namespace {

std::vector<std::string> seasonHeadings() {
  const auto* language = LocalizationManager::getInstance();
  if (language->arabic) return {"درجة", "فوز", "هزيمة", "تعادل"};
  if (language->turkish) return {"P", "G", "M", "B"};
  return {"P", "W", "L", "D"};
}

class PopupLeaderboardNew : public OnlyPopup<PopupLeaderboardNew> {
 public:
  void setUp(std::string whichSeason, std::string focusId, bool asTab) {
    season = std::move(whichSeason);
    focusUserId = std::move(focusId);
    popup->animated = !asTab;
    popup->silent = asTab;
  }

 private:
  void build() override {
    const bool running = season == "current";
    const DialogFrame frame = boardFrame(this, running ? "" : tr("Last Season"));
    auto* headerNode = content()->add<Node>({.z = 95});
    auto* board = addList<RankingBoard>(frame);
    if (running) {
      addLiveTabs(this, content(), false, frame.title->pos() - Vec2{.01_h, 0});
      addBoardSearch(frame, board);
    } else {
      frame.title->anchor(engine::corner::center);
      frame.title->pos({0, frame.title->pos().y});
    }

    const Rect caption = addText(headerNode, {.at = {frame.panel->box().x + .055_h, 74_u}, .anchor = engine::corner::left},
                                 tr("%s :", tr("total players")), look(.036_h).within(140_u))
                             ->box();
    auto* countLabel =
        addText(headerNode, {.at = {caption.right() + .02_h, 74_u}, .anchor = engine::corner::left}, "", look(.036_h, ink::gold));
    addBoardHeadings(headerNode, seasonHeadings(), 74_u, 15_u);

    board->onCount = [countLabel](int players) { countLabel->text(intFormat(players)); };
    board->onUnranked = engine::guard(alive, [this] { close(); });
    board->start({command::seasonBoard, command::playerRank, readSeasonLine, season}, focusUserId);
  }

  std::string season;
  std::string focusUserId;
};

}  // namespace

PopupBase* openLeaderboard(const std::string& season, const std::string& focusUserId) {
  return openPopup<PopupLeaderboardNew>(season, focusUserId, false);
}

PopupBase* openLeaderboardAsTab() { return openPopup<PopupLeaderboardNew>("current", "", true); }
