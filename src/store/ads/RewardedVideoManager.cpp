#include "RewardedVideoManager.h"

#include "Api.h"
#include "Commands.h"
#include "PopupVideoForExtraGold.h"
#include "core/Ask.h"
#include "core/AudioManager.h"
#include "core/Delegate.h"
#include "core/GameManager.h"
#include "net/SocketTCP.h"

namespace {
constexpr std::array rewardKeys{"matchresultVideoX2Gold", "matchresultVideoX2Point", "matchresultVideoRestoreSupporter"};
}

RewardedVideoManager* RewardedVideoManager::getInstance() {
  static auto* instance = new RewardedVideoManager;
  return instance;
}

void RewardedVideoManager::fetchData(Fn done) {
  ask(engine::page()->alive, command::matchVideoAllowances, Body::literal("{}"), [this, done](const Reply& reply) {
    for (size_t type = 0; type < rewardKeys.size(); ++type) allowances_[type] = reply.result.number(rewardKeys[type]);
    engine::fire(done);
  });
}

void RewardedVideoManager::forget() { values_ = allowances_ = {}; }

void RewardedVideoManager::setLastChanges(int gold, int fans, int points) { values_ = {gold, points, -fans}; }

int RewardedVideoManager::valueOf(RewardedVideoRewardType type) const { return type == NoVideo ? 0 : values_[size_t(type)]; }

RewardedVideoManager::RewardedVideoRewardType RewardedVideoManager::getCurrentRewardType() const {
  const bool pointsFirst = lastOffered_ == X2Gold;
  for (auto type : {RestoreSupporter, pointsFirst ? X2Point : X2Gold, pointsFirst ? X2Gold : X2Point})
    if (valueOf(type) > 0 && canWatchVideoForReward(type)) return type;
  return NoVideo;
}

int RewardedVideoManager::getNextGoldPointRewardVideoType() { return std::exchange(goldPointToggle_, 1 - goldPointToggle_); }

bool RewardedVideoManager::willShow() const {
  if (!delegate()->mainSocket->connected() || !delegate()->match.countsForSeason()) return false;
  return getCurrentRewardType() != NoVideo;
}

void RewardedVideoManager::checkShow(Outcome outcome) {
  if (!willShow()) return engine::fire(outcome, false, false, false);
  lastOffered_ = getCurrentRewardType();
  openPopup<PopupVideoForExtraGold>(lastOffered_, std::move(outcome));
}

void RewardedVideoManager::watchVideoForReward(RewardedVideoRewardType type, Fn done) {
  if (!canWatchVideoForReward(type)) return;
  --allowances_[size_t(type)];
  const Body claim{{"type", rewardKeys[size_t(type)]}, {"value", valueOf(type)}};
  adBreak(account, true, [claim, done, page = Alive::Token(engine::page()->alive), hush = std::make_shared<MusicHush>()] {
    auto answered = [done, page, hush](const Reply& reply) {
      if (!reply.silent) sound("purchase.wav");
      GameManager::fetchProfileData();
      if (page) engine::fire(done);
    };
    ask(account, command::claimMatchVideo, claim, answered, {.overlay = bool(page), .secret = true, .spends = true});
  });
}
