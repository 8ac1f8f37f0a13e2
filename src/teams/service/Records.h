// A team, its members and its bags, and how the server writes them.
#pragma once

#include <string>
#include <vector>

#include "core/FPlayerStyle.h"
#include "engine/Clock.h"

class Body;
class Json;

enum class CaptainType { none, member, captain, assistant };  // append new ones, because wall messages carry the number

enum class TeamListKind { plain, invitation, suggestion, searchResult = 4 };

inline constexpr int noTeamId = -1;  // where a list is about no team in particular

struct ChestRewardStruct {
  bool collected = false;
  std::string reward{};
  int value = 0;
};

struct Team {
  int clanId = 0;
  std::string name{};
  std::string description{};  // the slogan
  int icon = 1;
  int memberApproved = 0;
  int totalSupporter = 0;
  int minSupporter = 0;  // fans that it takes to join
  int rank = 0;
  int memberAwaiting = 0;
  int memberMax = 0;
  bool isMyTeam = false;
  bool isPublic = false;                 // joining needs no approval
  engine::Deadline warsRemainingTime{};  // to the weekend's team matches; none while they run
  int matchLeftCount = 0;
  std::vector<ChestRewardStruct> chestRewards{};  // of the own team only
  std::string joinStatus{};                       // the viewer's: "awaiting"
  std::string chatIp{};
  std::string chatPort{};
  TeamListKind listKind = TeamListKind::plain;
  std::string invitorName{};
  bool isFull() const { return memberApproved == memberMax; }
};

struct TeamMember {
  std::string userName{};
  FPlayerStyle style{};
  std::string userId{};
  CaptainType role = CaptainType::none;
  int supporters = 0;
  int bagStep = 0;
  int bagLimit = 0;
  int onlineState = 0;  // 0 offline, 1 online, 2 busy
  bool isMe = false;
  bool isOnline = false;
  bool isBusy = false;

  // Read and write the form that wall messages have. If an optional key is missing, its field stays as it is.
  void fromJson(const Json& value);
  Body ToJson() const;
};

struct TeamWithMembers {
  Team team{};
  std::vector<TeamMember> members{};  // the approved ones
};

enum class BagTypeNew { single, bronze, silver, gold, chest };

struct BagData {  // the single bag
  double remainingTime = 0;
  int bagStep = 0;
  int bagMax = 0;
  int bagType = 0;  // 1: the ordinary bag, 2: the super bag
  bool rewardPending = false;
  std::string rewardName{};
  int rewardValue = 0;
};

struct BagRewardStruct {
  BagTypeNew bagType = BagTypeNew::single;
  bool notCollected = false;
  std::string reward{};
  int value = 0;
};

struct BagDataNew {  // the weekday bags
  engine::Deadline timeLeftNextWeek{};
  engine::Deadline timeLeftDeadline{};
  int bagStep = 0;
  int bagMax = 0;
  int userStep = 0;
  int userMax = 0;
  BagTypeNew bagType = BagTypeNew::single;  // the one being filled
  bool allBagsCompleted = false;
  bool deadlineBeforeNextWeek = false;  // it is a weekday
  int missionId = 0;
  std::vector<BagRewardStruct> rewards{};
};

// One side of a finished match.
struct UserMatchResult {
  std::string userId{};
  std::string userName{};
  std::string country{};
  int score = 0;
  int fans = 0;
  FPlayerStyle style{};
};

// A member's line of the daily report.
struct UserDayInfo {
  std::string userName{};
  std::string userId{};
  int winCount = 0;
  int loseCount = 0;
  int matchCount = 0;
  int gainedSupporterCount = 0;  // negative: lost
  FPlayerStyle style{};
};
