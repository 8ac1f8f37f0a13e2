// A member as a row, with the buttons by which a team's leaders kick, promote and demote.
#pragma once

#include "Roster.h"

class ButtonImage;

class TeamMemberNode : public RosterRow {
 public:
  TeamMemberNode(float width, int index, const TeamMember& member, bool isOwnTeam);
  void highlight();
  void animateButtons(CaptainType viewerRole);  // shows the buttons that the viewer may use, or hides them again
  void addAssistant();
  void removeAssistant();

  ButtonImage* kickButton = nullptr;  // not on the viewer's own row
  ButtonImage* roleButton = nullptr;  // not on the captain's

 private:
  void addName();
  void addFans(bool isOwnTeam);
  void addBagProgress();
  void addButtons();
  void setRole(CaptainType role);
  Place badgePlace() const;

  Label* nameLabel_ = nullptr;
  Label* roleLabel_ = nullptr;
  Label* fansLabel_ = nullptr;
  Sprite* roleBadge_ = nullptr;
  Node* slideNode_ = nullptr;  // the fans, which make room for the buttons
  bool buttonsHidden_ = true;
};
