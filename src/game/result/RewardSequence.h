#pragma once

#include "EndView.h"

// What a match has brought, one step after the other: the pot, the statistics, gold for goals, the team's chest, a ball
// for the bag, a completed mission. It is a child of the view, and ends with it.
class RewardSequence : public Node {
 public:
  RewardSequence(EndView& view, Fn showMissions) : view_(view), showMissions_(std::move(showMissions)) {}
  void start();

 private:
  void pointToWinner();
  void countUp();
  Action counting(const StatRow& stat, CountPlan plan, const EndView::Row& row);
  void checkGiveExtraGold();
  void showExtraGold();
  void payExtraGold();
  void checkForTeamMatchGold();
  void checkForTimedBag();
  void checkMissions();
  void blinkTitle(Fn then);
  Action step(void (RewardSequence::*next)());

  EndView& view_;
  Fn showMissions_;
  int counted_ = 0;  // of the statistic whose turn it is
};
