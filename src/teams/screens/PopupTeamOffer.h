// The teams that have invited the player, and those that the server suggests.
#pragma once

#include "teams/service/Records.h"
#include "ui/popups/PopupBase.h"

class PopupTeamOffer : public OnlyPopup<PopupTeamOffer> {
 public:
  void setUp(std::vector<Team> teams) { teams_ = std::move(teams); }

 private:
  void build() override;
  void showAllTeams();

  std::vector<Team> teams_;
};
