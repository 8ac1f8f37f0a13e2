// What the buttons on the wall's cards do.
#include "WallNode.h"
#include "core/AudioManager.h"
#include "core/Bridge.h"
#include "core/Delegate.h"
#include "social/friends/Api.h"
#include "social/profile/Api.h"
#include "store/money/Api.h"
#include "teams/cards/MessageNodeBase.h"
#include "teams/chat/ChatHandler.h"
#include "teams/screens/Api.h"
#include "teams/service/Api.h"
#include "teams/weekend/Api.h"

namespace {

Fn profileOf(std::string userId) {
  return [userId] {
    if (!userId.empty()) showUserProfile(userId);
  };
}

// The card stays until the chat reports its removal.
void answerInvitation(const MessageDetail& invitation, int bet) {
  auto remove = [id = invitation.messageId] { TeamManager::getInstance()->getChatHandler()->removeMessage(id); };
  if (invitation.playerInfo.isMe) {
    Bridge::getInstance()->reportGAIEvent("Team", "Match Cancel", "");
    delegate()->cancelMatchRequest();
    return remove();
  }
  if (!payable({bet})) return;
  Bridge::getInstance()->reportGAIEvent("Team", "Match Accept", "");
  delegate()->acceptMatchRequest(invitation.playerInfo.userId, [remove](bool decided) {
    if (decided) remove();  // if the server was silent, somebody else may still accept the invitation
  });
}

}  // namespace

void WallNode::attachEventsToNodes(const MessageItemBase& item) {
  ButtonImage* firstButton = item.messageNode->firstButton();
  if (!firstButton) return;
  const MessageDetail& detail = item.detail;
  Fn first = profileOf(detail.playerInfo.userId);
  Fn second = first;
  if (const auto* info = bodyOf<InfoMessageStruct>(item))
    first = profileOf(info->userId);
  else if (bodyOf<AnnouncementStruct>(item))
    first = [] { FriendManager::openFriendPopup(); };
  else if (const auto* result = bodyOf<MatchResultInfoStruct>(item))
    second = profileOf(result->opponentInfo.userId);
  else if (const auto* invitation = bodyOf<MatchInviteStruct>(item))
    first = [detail, bet = invitation->goldValue] { answerInvitation(detail, bet); };
  else if (const auto* reward = bodyOf<TakeRewardStruct>(item))
    first = [this, source = reward->bagTypeNew, id = detail.messageId, firstButton] { collectReward(source, id, firstButton); };
  else if (const auto* day = bodyOf<EndOfDayStruct>(item))
    first = [rows = day->users] { openDailyReport(rows); };
  else if (const auto* weekend = bodyOf<TeamMatchReportBody>(item))
    first = [rows = weekend->users] { openTeamMatchReport(rows); };
  else if (bodyOf<MatchesInfoStruct>(item))
    first = [this] { engine::fire(teamMatchItemTapCallback_); };

  firstButton->onTap([first](ButtonImage*) { first(); });
  if (ButtonImage* secondButton = item.messageNode->secondButton()) secondButton->onTap([second](ButtonImage*) { second(); });
}

void WallNode::collectReward(BagTypeNew source, double messageId, ButtonImage* tapped) {
  tapped->setOpacity(150);
  TeamManager::getInstance()->collectBagReward(alive, source, [this, source, messageId, button = engine::Weak(tapped)](bool collected) {
    if (collected) {
      Bridge::getInstance()->reportGAIEvent("Team", "Bag Collected", to_string(int(source)));
      sound("correct.wav");
      removeMessageItem(messageId);
    } else if (button) {
      button->setOpacity(255);
    }
    // Without the fetch, a wall that reloads would offer it again.
    TeamManager::getInstance()->fetchTeamData(true, engine::guard(alive, [this] { removeCollectedRewards(); }));
  });
}

// Goes by the rewards that still wait, not by the tapped row. A request names only the kind of reward, so the server may hand out all of
// that kind at once. And a refusal may mean that an earlier answer was lost.
void WallNode::removeCollectedRewards() {
  for (const auto& [source, rows] : offeredRewards())
    for (size_t i = TeamManager::getInstance()->rewardsWaiting(source).size(); i < rows.size(); ++i) removeMessageItem(rows[i]);
}

std::map<BagTypeNew, std::vector<double>> WallNode::offeredRewards() const {
  std::map<BagTypeNew, std::vector<double>> offered;
  for (const Entry& entry : allItems_)
    if (const auto* reward = bodyOf<TakeRewardStruct>(*entry.item)) offered[reward->bagTypeNew].push_back(entry.item->detail.messageId);
  return offered;
}
