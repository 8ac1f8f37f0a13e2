// The videos that are offered for a match's result: its gold or points once more, or the lost fans back.
#pragma once

#include <array>

#include "core/Words.h"

class RewardedVideoManager {
 public:
  enum RewardedVideoRewardType { NoVideo = -1, X2Gold, X2Point, RestoreSupporter };
  using Outcome = std::function<void(bool goldDoubled, bool fansRestored, bool pointsDoubled)>;

  static RewardedVideoManager* getInstance();
  void fetchData(Fn done);  // how many of each the server allows; `done` runs whatever it says
  void forget();

  void setLastChanges(int gold, int fans, int points);
  int valueOf(RewardedVideoRewardType type) const;
  bool canWatchVideoForReward(RewardedVideoRewardType type) const { return type != NoVideo && allowances_[size_t(type)] > 0; }
  RewardedVideoRewardType getCurrentRewardType() const;
  int getNextGoldPointRewardVideoType();

  bool willShow() const;
  void checkShow(Outcome outcome);
  void watchVideoForReward(RewardedVideoRewardType type, Fn done);

 private:
  std::array<int, 3> values_{};  // by type, like the allowances
  std::array<int, 3> allowances_{};
  int goldPointToggle_ = 1;
  RewardedVideoRewardType lastOffered_ = NoVideo;
};
