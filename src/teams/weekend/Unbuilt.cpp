#include "Api.h"
#include "store/Api.h"
#include "ui/DialogSimpleAlert.h"
#include "ui/Make.h"

PopupBase* openTeamMatches() { return DialogSimpleAlert::show(tr("Info"), tr("Coming Soon")); }
void raiseTeamMatchesChatBadge(int) {}
PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem>) { return openTeamMatches(); }
PopupBase* openTeamMatchReport(TeamMatchReportStruct) { return openTeamMatches(); }
PopupBase* openTeamBags() { return openTeamMatches(); }

Node* addRewardText(Node* in, const std::string& kind, int value, RewardLook rewardLook) {
  return addText(in, {}, itemCaption(kind, value), look(rewardLook.textSize));
}
Node* addRewardPicture(Node* in, const std::string& kind, int value, RewardLook) { return addItemPicture(in, kind, value, .08_h); }

void TeamMatchChest::receiveGold(int, Fn done) { engine::fire(done); }
