#pragma once

#include "core/Words.h"

// What missions count. The server knows a mission by this number.
enum class DailyMissionEventType {
  WinSeasonWithoutConceding,
  WinSeasonByGoalDifference,
  WinSeasonMatches,
  WinOfflineMatches,
  CompleteBag,
  AddFriends,
  BuyItemAbovePrice,
  GetSeasonPoints,
  GetFans,
  PlayFriendlyMatches,
  WinSeasonWithoutPowers,
  SpinSpecialWheel,
  WinSpecialRoomMatches,
  WinOfflineCup,
  WinMenuBallGold,
  TieSeasonMatches,
  ScoreWithPower,
  WinRoomMatches,
  ScoreGoals,
  FaintOpponents,
  ShareScreenshot,
  BuyDiscountItem,
  SendSmileys,
  SpinFreeWheel,
  PlayTimedFriendlyMatch,
  PlayFriendlyMatchesInMode,
  WinSeasonInTeam,
  PlayTeammateMatches,
};

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();
  void loggedOut();
  void fetchMissionData(Fn done, bool assignIfNone);
  void handleEvent(DailyMissionEventType type, int amount, const std::string& text = {});
  bool isNewMissionAchived();  // true once for each
};

void openMissions(Fn closed = {});
