// The board with today's missions and their rewards, or with the time until the next ones.
#pragma once

#include <vector>

#include "engine/Clock.h"
#include "ui/popups/PopupBase.h"

class ButtonImage;
class DailyMissionNode;

class PopupDailyMission : public OnlyPopup<PopupDailyMission> {
 public:
  void setUp(bool newMissions, Fn closed);

 private:
  void build() override;
  bool nextDayHasBegun() const;
  bool outOfDate() const;
  void step(float dt) override;
  void missionActive();
  void addRow(const struct DailyMission& mission);
  void waitForNextMission();
  void initRewardButton();
  void setLoyaltyBanner();
  void setTime(int seconds);
  void renew();
  void reopen(float pause);
  void closed() override { engine::fire(closed_); }

  void claim();
  void collectGold(DailyMissionNode* row);
  void collectDiamonds();
  void giveReward(const std::string& action, ButtonImage* from, int amount, Fn landed, Fn over);
  void beckon(bool on);
  bool allCompleted() const;
  DailyMissionNode* firstWithGold() const;

  Fn closed_;
  Rect board_;
  std::vector<DailyMissionNode*> rows_;
  engine::Deadline nextDay_;  // when the next missions come; kept here, because `MissionService` may have fetched them by then
  Node* rewardNode_ = nullptr;
  ButtonImage* rewardButton_ = nullptr;
  Label* timeLabel_ = nullptr;
  int failedClaims_ = 0;  // the service's count when the board opened
  bool newMissions_ = false;
  bool rewardButtonArmed_ = false;
  bool animating_ = false;
  bool autoCollect_ = false;  // one tap takes all gold, then the diamonds
};
