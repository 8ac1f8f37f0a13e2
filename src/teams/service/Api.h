#pragma once

#include "core/Words.h"

class TeamManager {
 public:
  static TeamManager* getInstance();
  void fetchTeamData(bool force, Fn done = {});

  // What the server's configuration sets.
  int giftPercent = 0, bagOpenUserCount = 0, listViewUserCount = 0, createDiamond = 0, createMinSupporters = 0, memberCountMax = 0,
      maxDelayForServerRequest = 0;
};
