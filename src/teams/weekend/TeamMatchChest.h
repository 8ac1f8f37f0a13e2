// After a won team match: the team's chest slides into the corner of the page, takes a few coins, and leaves.
#pragma once

#include "core/Words.h"

class TeamMatchChest : public Node {
 public:
  static void receiveGold(int count, Fn done);  // `done` does not run if the page goes first
  TeamMatchChest();

 private:
  void launchCoin(Fn arrived);
  void increaseGoldCount(int n, int count, Fn done);
  Vec2 hidingPlace() const { return {-1.5f * chestSize, -1.5f * chestSize}; }

  float chestSize = .2_h;
  Sprite* chestIcon = nullptr;
};
