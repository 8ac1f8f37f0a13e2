// A centred row of the running boosters with their time left. Each leads to its place in the store.
#pragma once

#include <vector>

#include "SpecialProductManager.h"

class BoosterBadges : public Node {
 public:
  void addBadge(Booster booster, engine::Deadline end);

 private:
  void retire(Node* badge);
  void setX2ItemPositions(bool slide);

  std::vector<Node*> x2Badges_;
  float plateWidth_ = 0;
};
