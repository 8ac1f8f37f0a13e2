#include "RequestListScrollNode.h"

#include "TeamNode.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/popups/DialogSimpleAlert.h"
#include "ui/popups/Dialogs.h"

using namespace engine;

namespace {

struct RequestMemberNode : RosterRow {
  RequestMemberNode(float width, const TeamMember& applicant, std::function<void(RosterRow*)> accept,
                    std::function<void(RosterRow*)> reject)
      : RosterRow(width, applicant) {
    addText(this, {.at = {avatarFrame_->box().right() + .035_h, 0}, .anchor = corner::left}, member.userName,
            look(.045_h, ink::gold).within(.32f * plate_.w));
    auto* icon = add<Sprite>({.at = {plate_.right() - .36_h, 0}, .height = .06_h}, "popup/team/online-user.png");
    addText(this, {.at = {icon->box().x - .01_h, 0}, .anchor = corner::right}, fanCountText(member.supporters), look(.037_h).within(.22_h));
    addButton(this, {.at = {plate_.right() - .2_h, 0}, .height = .075_h, .name = "accept"}, "popup/friendsNew/accept.png",
              [this, accept] { accept(this); });
    addButton(this, {.at = {plate_.right() - .08_h, 0}, .height = .075_h, .name = "reject"}, "popup/friendsNew/reject.png",
              [this, reject] { reject(this); });
  }
};

}  // namespace

void RequestListScrollNode::addItems(const std::vector<TeamMember>& applicants) {
  auto accept = [this](RosterRow* row) { askToAccept(row); };
  auto reject = [this](RosterRow* row) { askToReject(row); };
  for (const TeamMember& applicant : applicants) append(content->add<RequestMemberNode>(viewWidth, applicant, accept, reject));
  if (!applicants.empty()) return;

  disableScrolling();
  auto* none = addText(content, {}, tr("You have no join requests"), look(.065f * viewHeight).within(.9f * viewWidth));
  none->opacity(150);
  none->scale(Vec2{1, 0});
  none->run(scaleTo(1, .2f));
}

void RequestListScrollNode::askToAccept(RosterRow* row) {
  auto* teams = TeamManager::getInstance();
  if (teams->getTeamData().memberApproved >= teams->clanMemberCountMax) {
    DialogSimpleAlert::show(tr("Team is Full"), tr("You can't have more players in the team."));
    return;
  }
  auto accept = [this, row, teams] {
    Bridge::getInstance()->reportGAIEvent("Team", "Request", "Accept");
    sound("correct.wav");
    teams->approveJoinRequest(row->member.userId);
    answered(row);
  };
  confirm({.title = tr("Add"), .message = tr("Are you sure you want to add %s to team?", row->member.userName)}, guard(row->alive, accept));
}

void RequestListScrollNode::askToReject(RosterRow* row) {
  auto reject = [this, row] {
    Bridge::getInstance()->reportGAIEvent("Team", "Request", "Reject");
    sound("delete.wav");
    TeamManager::getInstance()->disapproveJoinRequest(row->member.userId);
    answered(row);
  };
  confirm({.title = tr("Reject"), .message = tr("Are you sure you want to reject %s?", row->member.userName)}, guard(row->alive, reject));
}

void RequestListScrollNode::answered(RosterRow* row) {
  takeOut(row);
  fire(onAnswered, int(rows.size()));
}
