// The members of the player's own team: leaders manage them here, and anybody may leave.
#pragma once

#include "teams/service/Records.h"
#include "ui/popups/PopupBase.h"

class PopupTeamMembers : public OnlyPopup<PopupTeamMembers> {
 public:
  void setUp(TeamWithMembers ownTeam) { shown_ = std::move(ownTeam); }

 private:
  void build() override;
  void askToLeave();
  void leave();

  TeamWithMembers shown_;
};
