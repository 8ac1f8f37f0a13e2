#include "TeamMatchRewardNode.h"

#include <algorithm>

#include "Rewards.h"
#include "teams/service/Api.h"
#include "ui/Make.h"
#include "ui/lists/Rows.h"

using namespace engine;

TeamMatchRewardNode::TeamMatchRewardNode(float width, const RewardItem& tier, bool focused) {
  add<Sprite>({.at = {0, -rowHeight / 2}, .anchor = corner::left, .width = width, .height = .002_h}, "popup/team/line.png");
  float captionX = .05f * width;
  if (focused) {
    add<Sprite>({.at = {width / 2, 0}, .width = .92f * width, .height = .85f * rowHeight, .name = "reachedTier"},
                "popup/team/reward-focus-bg.png");
    add<Sprite>({.at = {captionX, 0}, .anchor = corner::left, .height = .75f * rowHeight}, TeamManager::getInstance()->getFlagPath());
    captionX += .75f * rowHeight + .02_h;
  }

  float right = .92f * width;
  if (tier.rewardType != "gold" && tier.rewardType != "diamond") {
    addRewardPicture(this, tier.rewardType, tier.rewardValue)->pos({right - .025_h, 0});
    right -= .075_h;
  }
  auto* reward = addRewardText(this, tier.rewardType, tier.rewardValue);
  reward->pos({right - reward->familyBox().w / 2, 0});
  if (focused) recolor(reward->rewardLabel, ink::white);

  const float room = std::min(width / 2, reward->familyBox().x - captionX - .01_h);
  addText(this, {.at = {captionX, 0}, .anchor = corner::left}, getTextForIndex(tier.index, tier.rankLimit),
          look(.5f * rowHeight, focused ? ink::white : ink::gold).within(room));
}

const RewardItem* reachedTier(const TeamMatchesPageData& page) {
  const auto found = std::ranges::find_if(page.rewards, [&](const RewardItem& tier) { return tier.rankLimit >= page.myRankDetail.rank; });
  return found == page.rewards.end() ? nullptr : &*found;
}
