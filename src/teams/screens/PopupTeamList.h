// The leaderboard of teams, with a search by name.
#pragma once

#include "Api.h"
#include "ui/lists/PageOf.h"
#include "ui/popups/Dialogs.h"

class SearchBar;
class TeamScrollNode;

class PopupTeamList : public OnlyPopup<PopupTeamList> {
 public:
  void setUp(int focusTeamId, TeamListButton button, PageOf<Team> first);

 private:
  void build() override;
  void addBottomButton();
  void search(const std::string& term);
  void showLeaderboard();

  int focusTeamId_ = noTeamId;
  TeamListButton button_ = TeamListButton::none;
  PageOf<Team> initialTeams_;
  std::string lastSearchTerm_;
  DialogFrame frame_;
  SearchBar* searchBar_ = nullptr;
  TeamScrollNode* teamList_ = nullptr;
};
