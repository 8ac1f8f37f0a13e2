// The three missions of the day. Report here whatever the player does that missions count.
#pragma once

#include "core/Words.h"
#include "engine/Clock.h"

// What a mission can ask the player to do. The server knows a mission by this number.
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

inline constexpr int missionsADay = 3;

class DailyMissionManager {
 public:
  static DailyMissionManager* getInstance();

  // `done` runs once, whatever the server says. `assignIfNone`: new missions are drawn when it has none.
  void fetchMissionData(Fn done, bool assignIfNone);
  void handleEvent(DailyMissionEventType type, int amount, const std::string& text = {});
  bool hasMission(DailyMissionEventType type) const;  // that is not completed yet
  engine::Deadline nextMissions() const;              // when the next day's can be fetched
  int notificationCount() const;                      // for the badge of the missions button
  bool isNewMissionAchived();                         // whether one was completed; a call resets it, and so does opening the board
};

void openMissions(Fn closed = {});  // fetches them first, behind the overlay
