#include "PopupTeamOffer.h"

#include "PopupTeamList.h"
#include "TeamFrame.h"
#include "teams/lists/TeamScrollNode.h"
#include "teams/service/Api.h"

void PopupTeamOffer::build() {
  TeamManager::getInstance()->badge.seen();
  const DialogFrame frame = centredFrame(this, tr("Team Suggestions For You"));
  addFootButton(frame, .2f, tr("All Teams"), [this] { showAllTeams(); });
  auto* list = addList<TeamScrollNode>(frame);
  list->onTeam = [this](int id) { showSheetOver(this, id); };
  list->addFirstItems({teams_});
}

void PopupTeamOffer::showAllTeams() {
  TeamManager::getInstance()->getTeamRankList(behindOverlay(alive), noTeamId, [this](const PageOf<Team>& first) {
    hideWhileOpen(this, openPopup<PopupTeamList>(noTeamId, TeamListButton::none, first));
  });
}
