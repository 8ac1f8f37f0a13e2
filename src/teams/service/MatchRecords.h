// What the server tells of the weekend's team matches.
#pragma once

#include <string>
#include <vector>

#include "core/FPlayerStyle.h"
#include "engine/Clock.h"

class Json;

struct RewardItem {
  int rankLimit = 0;
  std::string rewardType{};
  int rewardValue = 0;
  int index = 0;
};

struct TeamMatchLeadersItem {
  int teamId = 0;
  std::string name{};
  int rank = 0;
  int flagIndex = 0;
  int point = 0;
  int supporter = 0;
  int win = 0;
  int lose = 0;
};

struct SpecialMatchInfo {
  std::string ID1{};
  std::string ID2{};
  std::string username1{};
  std::string username2{};
  int score1 = 0;
  int score2 = 0;
  int player1TeamFlagIndex = 0;
  int player2TeamFlagIndex = 0;
};

struct TeamMatchesPageData {
  engine::Deadline timeLeft{};  // infinite if they don't end
  std::string seasonName{};
  int seasonNumber = 0;
  int totalGoldCount = 0;
  engine::Deadline timeLeftToCallTeam{};
  int matchLeftCount = 0;
  int diamondToPlayMatch = 0;
  int diamondToIncreaseMatchCount = 0;
  int increaseMatchCount = 0;
  int moreMatch = 0;
  std::vector<RewardItem> rewards{};
  std::vector<TeamMatchLeadersItem> topTeams{};
  TeamMatchLeadersItem myRankDetail{};
  std::vector<SpecialMatchInfo> specialMatches{};

  void fromJson(const Json& result);
};

struct TeamMatchesLeaderBoard {
  std::vector<TeamMatchLeadersItem> list{};
  int count = 0;
  int page = 0;
  int pages = 0;
  int perpage = 0;

  void fromJson(const Json& result);
};

struct TeamMatchReportUserInfo {
  std::string userName{};
  std::string userId{};
  int winCount = 0;
  int loseCount = 0;
  int gainedPointCount = 0;
  int gainedGoldCount = 0;
  FPlayerStyle style{};

  void fromJson(const Json& value);
};
using TeamMatchReportStruct = std::vector<TeamMatchReportUserInfo>;
