// The sheet of one team: crest, slogan and members, and a button to join it or to take the request back.
#pragma once

#include <optional>

#include "core/Busy.h"
#include "teams/service/Records.h"
#include "ui/popups/Dialogs.h"

class ButtonImageWithText;
class TeamFigures;

class PopupTeamDetails : public OnlyPopup<PopupTeamDetails> {
 public:
  void setUp(TeamWithMembers team, std::string highlightUserId);

 private:
  void build() override;
  void addHeader(const DialogFrame& frame);
  bool isOwnTeam() const;
  bool isTeamFull() const;
  bool lacksFans() const;
  std::string actionWords() const;
  void act();
  void joinTeam();
  void afterAMoment(Fn show);  // behind the overlay
  void showBanned();
  void showRequestSent();
  void enterTeam();
  void cancelRequest();
  void showAccepted();
  void takeRequestBack();

  Team team_;
  std::vector<TeamMember> members_;
  std::string highlightUserId_;
  bool requested_ = false;
  std::optional<Busy> overlay_;
  TeamFigures* figures_ = nullptr;
  ButtonImageWithText* actionButton_ = nullptr;
};
