#include "PopupTeamList.h"

#include "PopupTeamDetails.h"
#include "PopupTeamMembers.h"
#include "TeamFrame.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "engine/App.h"
#include "social/boards/Api.h"
#include "teams/lists/TeamScrollNode.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/fields/GenericTextField.h"
#include "ui/lists/Rows.h"
#include "ui/popups/PopupManager.h"

void showTeamLeaderboard(int focusTeamId, TeamListButton button) {
  auto show = [=](const PageOf<Team>& first) { openPopup<PopupTeamList>(focusTeamId, button, first); };
  TeamManager::getInstance()->getTeamRankList(behindOverlay(engine::page()->alive), focusTeamId,
                                              engine::guard(PopupManager::getInstance()->wanted, show));
}

void PopupTeamList::setUp(int focusTeamId, TeamListButton button, PageOf<Team> first) {
  focusTeamId_ = focusTeamId;
  button_ = button;
  initialTeams_ = std::move(first);
  PopupTeamMembers::closeActivePopup();
  PopupTeamDetails::closeActivePopup();
}

void PopupTeamList::build() {
  frame_ = listFrame(this, "");
  const Rect panel = frame_.panel->box();
  searchBar_ = addSearchBar(
      content(), {}, tr("Search Team"), [this](const std::string& term) { search(term); }, [this] { showLeaderboard(); });
  searchBar_->pos({.42f * panel.w - searchBar_->bar->box().w / 2, frame_.title->pos().y});
  searchBar_->z(92);
  searchBar_->field->maxLength = longestTeamName;

  teamList_ = addList<TeamScrollNode>(frame_);
  teamList_->onTeam = [this](int id) { showSheetOver(this, id); };
  addBottomButton();
  showLeaderboard();
}

void PopupTeamList::addBottomButton() {
  constexpr int farDown = 51;
  if (button_ == TeamListButton::playerLeaderboard) {
    auto* button = addFootButton(frame_, .2f, tr("Player Leaderboard"), [this] {
      close();
      openFanBoard();
    });
    if (!delegate()->randomMatchmaking) return;
    button->disable();
    button->image->tint({120, 120, 120});
    button->label->opacity(120);
  } else if (button_ == TeamListButton::goToTop && !initialTeams_.rows.empty() && initialTeams_.rows.front().rank >= farDown) {
    addFootButton(frame_, .2f, tr("Go To Top"), [this] {
      close();
      showTeamLeaderboard(noTeamId, TeamListButton::none);
    });
  }
}

void PopupTeamList::showLeaderboard() {
  lastSearchTerm_.clear();
  frame_.title->text(tr("Team Leaderboard"));
  teamList_->addFirstItems(initialTeams_, focusTeamId_);
}

void PopupTeamList::search(const std::string& term) {
  if (term == lastSearchTerm_) return sound("wrong.wav");
  TeamManager::getInstance()->searchTeam(behindOverlay(alive), term, [this, term](const PageOf<Team>& found) {
    lastSearchTerm_ = found.ok ? term : "";
    searchBar_->answered();
    frame_.title->text(tr("Search Result"));
    teamList_->addFirstItems(found);
  });
}
