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

std::vector<BagRewardStruct> TeamManager::rewardsWaiting() const {
  std::vector<BagRewardStruct> all;
  if (bagData_.rewardPending) all.push_back({BagTypeNew::single, true, bagData_.rewardName, bagData_.rewardValue});
  for (const BagRewardStruct& bag : bagDataNew_.rewards)
    if (bag.notCollected) all.push_back(bag);
  for (const ChestRewardStruct& chest : team_.chestRewards)
    if (!chest.collected) all.push_back({BagTypeNew::chest, true, chest.reward, chest.value});
  return all;
}

std::vector<BagRewardStruct> TeamManager::rewardsWaiting(BagTypeNew kind) const {
  std::vector<BagRewardStruct> some = rewardsWaiting();
  std::erase_if(some, [kind](const BagRewardStruct& reward) { return reward.bagType != kind; });
  return some;
}

void TeamManager::collectBagReward(const TeamAsker& asker, BagTypeNew kind, std::function<void(bool)> done) {
  Body body{{"bag", kind}, {"reqtype", "getmultireward"}};
  if (kind == BagTypeNew::single) body = {{"reqtype", "getreward"}};
  if (kind == BagTypeNew::chest) body = {{"reqtype", "chestreward"}};
  auto answered = [this, kind, done, rewards = rewardsWaiting(kind), errand = Errand(asker)](const Reply& reply) {
    const bool collected = reply.ok || (undecided(reply) && rewardsWaiting(kind).size() < rewards.size());
    if (errand.end()) engine::fire(done, collected);
    if (!collected) return;
    // The server may have handed out all of them at once.
    for (const BagRewardStruct& reward : rewards) GameManager::fetchDataForReward(reward.reward, reward.value);
    if (rewards.empty()) GameManager::fetchProfileData();
  };
  ask(account, command::teamReward, body, answered, {.spends = true, .inDoubt = [this](Fn next) { fetchTeamData(true, next); }});
}
