#pragma once

#include "core/UserSettings.h"
#include "core/Words.h"

struct Team {
  int clanId = 0;
  std::string name{};
  int icon = 1;
  int rank = 0;
};

struct TeamWithMembers {
  Team team{};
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

class TeamManager {
 public:
  static TeamManager* getInstance();
  void eraseAllData();
  void fetchTeamData(bool force, Fn done = {});
  bool hasTeam() const;
  Team getTeamData() const;
  std::string getFlagPath() const;
  static std::string getFlagPathByIndex(int index);
  void getTeamDetail(Alive::Token owner, int teamId, std::function<void(const TeamWithMembers&)> done);  // only if it comes
  void showTeamInfo(int teamId, const std::string& highlightUserId = {});
  void shareMatchResult(const UserMatchResult& a, const UserMatchResult& b, bool isClanMatch, Fn done = {});
  int teamMatchPoints() const;  // the player's, as the team matches' page last had them

  bool lastTeamMatchWon = false;

  // What the server's configuration sets.
  int giftPercent = 0, bagOpenUserCount = 0, listViewUserCount = 0, createDiamond = 0, createMinSupporters = 0, memberCountMax = 0,
      maxDelayForServerRequest = 0;
};
