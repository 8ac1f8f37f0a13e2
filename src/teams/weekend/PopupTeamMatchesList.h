// The weekend's ranking of all teams, fetched page by page as it is scrolled.
#pragma once

#include "teams/service/MatchRecords.h"
#include "teams/service/Records.h"
#include "ui/popups/PopupBase.h"

class PopupTeamMatchesList : public OnlyPopup<PopupTeamMatchesList> {
 public:
  void setUp(int ownTeamId, TeamMatchesLeaderBoard firstPage);

 protected:
  void build() override;

 private:
  int ownTeamId_ = noTeamId;
  TeamMatchesLeaderBoard firstPage_;
};
