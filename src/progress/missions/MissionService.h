// Today's missions as the server knows them: fetched, drawn where it has none, and collected.
#pragma once

#include "MissionCounter.h"
#include "core/Ask.h"
#include "engine/Clock.h"

class MissionService {
 public:
  static constexpr int shortestPeriod = 1800;  // seconds; with less left, no missions are handed out
  static constexpr int pauseBetweenPeriods = 900;

  static MissionService& get();
  static bool switchedOn();

  void fetch(std::function<void(bool ok)> done, bool assignIfNone);
  void collectGold(DailyMissionEventType mission);
  void collectDiamonds();
  void forget();

  int remainingTimeToFinish() const;  // negative once it is over
  int remainingTimeForNextMissions() const { return remainingTimeToFinish() + pauseBetweenPeriods; }
  engine::Deadline nextMissions() const { return {end_.at + pauseBetweenPeriods}; }
  bool rewardWaits() const;  // and can still be taken
  int streakBonus() const { return missionDiamondRewardDaily * consecutiveMissionsCount; }
  int diamondReward() const { return missionDiamondReward + streakBonus(); }

  MissionCounter today;
  int missionDiamondReward = 0;
  int missionDiamondRewardDaily = 0;  // more for each day of the streak
  int consecutiveMissionsCount = 0;
  int totalMissionsCount = 0;
  bool diamondRewardCollected = false;  // or there is none in this period
  bool newMissionAchieved = false;
  bool newMissionsSet = false;
  int failedClaims = 0;
  bool stale = false;  // `fetch` must ask the server again what is collected; today's missions are kept until it answers

 private:
  bool running() const { return !today.missions.empty() && remainingTimeToFinish() > 0; }
  void takeState(const Reply& reply);
  void takeTotals(const Json& result);
  bool takeMissions(const std::vector<Json>& assigned);
  void setTodaysMissions();
  void collectReward(const char* rewardType, int id, Done collected);
  void scheduleNotification(int diamondsFirst, int diamondsSecond) const;

  engine::Deadline end_{-pauseBetweenPeriods};  // so that `nextMissions` has passed as long as no answer has come
  JoinedFetch<bool> fetch_;
  bool assignIfNone_ = false;
};
