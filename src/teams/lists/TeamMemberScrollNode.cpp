#include "TeamMemberScrollNode.h"

#include "TeamMemberNode.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "teams/service/Api.h"
#include "ui/ButtonImage.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

void TeamMemberScrollNode::addItems(const std::vector<TeamMember>& members, bool isOwnTeam, const std::string& highlightUserId) {
  for (const TeamMember& member : members) {
    TeamMemberNode* row = createTeamMemberItemNode(member, isOwnTeam);
    if (member.userId == highlightUserId) row->highlight();
    append(row);
  }
}

TeamMemberNode* TeamMemberScrollNode::createTeamMemberItemNode(const TeamMember& member, bool isOwnTeam) {
  auto* row = content->add<TeamMemberNode>(viewWidth, int(rows.size()), member, isOwnTeam);
  if (row->roleButton) row->roleButton->onTap([this, row](ButtonImage*) { askToChangeRole(row); });
  if (row->kickButton) row->kickButton->onTap([this, row](ButtonImage*) { askToKick(row); });
  return row;
}

void TeamMemberScrollNode::animateItems(CaptainType viewerRole) {
  for (RosterRow* row : rows)
    if (!row->member.isMe) static_cast<TeamMemberNode*>(row)->animateButtons(viewerRole);
}

void TeamMemberScrollNode::askToChangeRole(TeamMemberNode* row) {
  const std::string& name = row->member.userName;
  auto promote = [row] {
    Bridge::getInstance()->reportGAIEvent("Team", "Action", "Upgraded");
    TeamManager::getInstance()->upgradeMember(row->member.userId);
    row->addAssistant();
  };
  auto demote = [row] {
    Bridge::getInstance()->reportGAIEvent("Team", "Action", "Downgraded");
    TeamManager::getInstance()->downgradeMember(row->member.userId);
    row->removeAssistant();
  };
  if (row->member.role == CaptainType::member)
    confirm({.title = tr("Authorize"), .message = tr("Are you sure you want to assign %s as Assistant Captain?", name), .teamStyle = true},
            engine::guard(row->alive, promote));
  else
    confirm({.title = tr("Deauthorize"), .message = tr("Are you sure you want to deauthorize %s?", name), .teamStyle = true},
            engine::guard(row->alive, demote));
}

void TeamMemberScrollNode::askToKick(TeamMemberNode* row) {
  auto* teams = TeamManager::getInstance();
  if (teams->teamMatchesHoldMembers()) {
    DialogSimpleAlert::show(tr("Team Matches"), tr("You can't kick any players during Team Matches."));
    return;
  }
  auto kick = [this, row, teams] {
    Bridge::getInstance()->reportGAIEvent("Team", "Action", "Kicked");
    sound("delete.wav");
    teams->kickMember(row->member.userId);
    takeOut(row);
    engine::fire(onKicked);
  };
  const std::string question = tr("Are you sure you want to kick %s from team?", row->member.userName);
  confirm({.title = tr("Kick From Team"), .message = question, .teamStyle = true}, engine::guard(row->alive, kick));
}
