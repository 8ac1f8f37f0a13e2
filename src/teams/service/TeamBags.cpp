#include <algorithm>

#include "Commands.h"
#include "Errand.h"
#include "core/GameManager.h"

std::string TeamManager::getBagNameFromType(BagTypeNew type) {
  if (type == BagTypeNew::bronze) return tr("Bronze Bag");
  if (type == BagTypeNew::silver) return tr("Silver Bag");
  if (type == BagTypeNew::gold) return tr("Gold Bag");
  return "";
}

int TeamManager::rewardsWaiting(BagTypeNew kind) const {
  if (kind == BagTypeNew::single) return bagData_.rewardPending;
  if (kind == BagTypeNew::chest) return int(std::ranges::count(team_.chestRewards, false, &ChestRewardStruct::collected));
  const auto waits = [kind](const BagRewardStruct& bag) { return bag.bagType == kind && bag.notCollected; };
  return int(std::ranges::count_if(bagDataNew_.rewards, waits));
}

void TeamManager::collectBagReward(const TeamAsker& asker, BagTypeNew kind, std::function<void(bool)> done) {
  Body body;
  BagRewardStruct prize;  // without a name it is money: the profile tells
  if (kind == BagTypeNew::single) {
    body = {{"reqtype", "getreward"}};
    prize = {.reward = bagData_.rewardName, .value = bagData_.rewardValue};
  } else if (kind == BagTypeNew::chest) {
    body = {{"reqtype", "chestreward"}};
  } else {
    body = {{"bag", kind}, {"reqtype", "getmultireward"}};
    const auto found = std::ranges::find(bagDataNew_.rewards, kind, &BagRewardStruct::bagType);
    if (found != bagDataNew_.rewards.end()) prize = *found;
  }
  auto answered = [this, kind, prize, done, waiting = rewardsWaiting(kind), errand = Errand(asker)](const Reply& reply) {
    const bool collected = reply.ok || (undecided(reply) && rewardsWaiting(kind) < waiting);
    if (errand.end()) engine::fire(done, collected);
    if (!collected) return;
    if (prize.reward.empty())
      GameManager::fetchProfileData();
    else
      GameManager::fetchDataForReward(prize.reward, prize.value);
  };
  ask(account, command::teamReward, body, answered, {.spends = true, .inDoubt = [this](Fn next) { fetchTeamData(true, next); }});
}
