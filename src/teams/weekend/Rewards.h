// A team's reward in words and as a picture. Each is a node about the origin of `in`; `familyBox` tells its size.
#pragma once

#include "core/Words.h"

struct RewardLook {
  float textSize = .035_h;
  bool onWall = false;  // a larger picture; diamonds are counted in white, and gold never has the smallest packet's picture
};

// An amount with its coin or diamond, or the name of the thing.
class RewardText : public Node {
 public:
  RewardText(const std::string& kind, int value, RewardLook rewardLook);

  Label* rewardLabel = nullptr;

 private:
  void addCurrency(bool diamonds);
};

RewardText* addRewardText(Node* in, const std::string& kind, int value, RewardLook rewardLook = {});
Node* addRewardPicture(Node* in, const std::string& kind, int value, RewardLook rewardLook = {});  // small, and pulsing
std::string getTextForIndex(int index, int rankLimit);                                             // a tier's caption: "Champion", "Top 10"
