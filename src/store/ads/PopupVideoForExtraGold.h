// Asks after a match whether the player will watch a video for one reward.
#pragma once

#include "RewardedVideoManager.h"
#include "ui/popups/PopupBase.h"

class PopupVideoForExtraGold : public PopupBase {
 public:
  void setUp(RewardedVideoManager::RewardedVideoRewardType type, RewardedVideoManager::Outcome outcome);

 private:
  void build() override;
  void accept();
  void decline();

  RewardedVideoManager::RewardedVideoRewardType type_ = RewardedVideoManager::X2Gold;
  RewardedVideoManager::Outcome outcome_;
};
