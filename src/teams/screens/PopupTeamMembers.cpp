#include "PopupTeamMembers.h"

#include "Api.h"
#include "TeamFrame.h"
#include "core/Ask.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "social/friends/Api.h"
#include "teams/lists/TeamMemberScrollNode.h"
#include "teams/lists/TeamNode.h"
#include "teams/service/Api.h"
#include "ui/ButtonImageWithText.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"

namespace {

std::string leavingQuestion(CaptainType role, int members) {
  const std::string question = tr("Are you sure you want to leave the team?");
  if (role == CaptainType::captain)
    return (members == 1 ? tr("Team will be deleted.") : tr("You can never be Captain again.")) + " " + question;
  if (role == CaptainType::assistant) return tr("You will lose your powers as an Assistant Captain.") + " " + question;
  return question;
}

void startAnewWithoutTeam() {
  Bridge::getInstance()->reportGAIEvent("Team", "Action", "Left Team");
  TeamManager::getInstance()->eraseAllData();
  delegate()->justLoggedIn = true;
  delegate()->page("Splash", false);
}

}  // namespace

PopupBase* openTeamMembers(const TeamWithMembers& ownTeam) { return openPopup<PopupTeamMembers>(ownTeam); }

void PopupTeamMembers::build() {
  const auto* teams = TeamManager::getInstance();
  const DialogFrame frame = listFrame(this, tr("Players"));
  const Rect panel = frame.panel->box();
  frame.title->maxWidth(.22f * panel.w);
  auto* list = addList<TeamMemberScrollNode>(frame);
  list->addItems(shown_.members, true, "");

  Node* header = content()->add<Node>({.at = {0, frame.title->pos().y}, .z = 95});
  const auto* figures = header->add<TeamFigures>({.at = {frame.title->box().right() + .04_h, 0}}, shown_.team);
  list->onKicked = [figures, teams] { figures->membersLabel->text(memberCountText(teams->getTeamData().memberApproved)); };
  addButton(header, {.at = {panel.right() - .34_h, 0}, .height = .075_h}, "button/orange-150x50.png", tr("Leave"), [this] {
    askToLeave();
  })->labelFitH(.034_h);
  const CaptainType role = teams->getMyRole();
  if ((role == CaptainType::captain || role == CaptainType::assistant) && teams->getTeamData().memberApproved > 1)
    addButton(header, {.at = {panel.right() - .165_h, 0}, .height = .07_h, .name = "manage"}, "popup/team/settings-icon.png",
              [list, teams] { list->animateItems(teams->getMyRole()); });
  if (!teams->getTeamData().isFull()) addFootButton(frame, .18f, tr("Invite"), [] { FriendManager::openFriendPopup(false); });
}

void PopupTeamMembers::askToLeave() {
  const auto& teams = *TeamManager::getInstance();
  if (teams.teamMatchesHoldMembers()) {
    DialogSimpleAlert::show(tr("Team Matches"), tr("You can't leave your team during Team Matches."));
    return;
  }
  confirm({.title = tr("Leave Team"), .message = leavingQuestion(teams.getMyRole(), teams.getTeamData().memberApproved), .teamStyle = true},
          engine::guard(alive, [this] { leave(); }));
}

void PopupTeamMembers::leave() {
  auto* teams = TeamManager::getInstance();
  if (!teams->hasTeam()) return startAnewWithoutTeam();
  teams->quitTeam(behindOverlay(alive), [teams](const Reply& reply) {
    if (teams->hasTeam() && refused(reply, tr("Leave Team"))) return;
    startAnewWithoutTeam();
  });
}
