// The members of one team. Kicks and changes of role show at once, without waiting for the server.
#pragma once

#include "Roster.h"

class TeamMemberNode;

class TeamMemberScrollNode : public Roster {
 public:
  void addItems(const std::vector<TeamMember>& members, bool isOwnTeam, const std::string& highlightUserId);
  void animateItems(CaptainType viewerRole);

  Fn onKicked;

 private:
  TeamMemberNode* createTeamMemberItemNode(const TeamMember& member, bool isOwnTeam);
  void askToChangeRole(TeamMemberNode* row);
  void askToKick(TeamMemberNode* row);
};
