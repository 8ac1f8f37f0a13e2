// A list of teams. If it begins with a page of the leaderboard, it fetches the others as the player scrolls.
#pragma once

#include "teams/service/Records.h"
#include "ui/lists/PagedList.h"

class TeamScrollNode : public PagedList<Team> {
 public:
  void addFirstItems(PageOf<Team> first, int focusTeamId = noTeamId);
  std::function<void(int teamId)> onTeam{};

 private:
  Node* row(Node* in, const Team& team, bool own) override;
  bool own(const Team& team) const override { return team.clanId == focusTeamId_; }
  bool same(const Team& a, const Team& b) const override { return a.clanId == b.clanId; }
  void fetch(int page, std::function<void(PageOf<Team>)> done) override;
  void showNoResults();

  int focusTeamId_ = noTeamId;
  Label* noResultsLabel_ = nullptr;
};
