// All missions there are, with the ranges of their numbers and rewards.
#pragma once

#include <string>
#include <vector>

#include "Api.h"

// A template from the table, or one of today's missions made from it.
struct DailyMission {
  std::string text{};  // in the player's language; a template's has placeholders
  DailyMissionEventType type{};
  int reward = 0;  // gold
  int target = 0;  // the count to reach, or what a single event must reach
  int minParam = 1;
  int maxParam = 1;
  std::string paramText{};  // a room, a power and so on; untranslated
  bool textParamFirst = true;
  int progress = 0;
  int goal = 1;
  bool singleEvent = false;
  int tier = 1;  // of difficulty, up to 3
  bool completed = false;
  int minReward = 0;
  int maxReward = 0;
  bool collected = false;
  bool withdrawn = false;  // only the server may assign it

  bool holdsGold() const { return completed && !collected; }
  void takeTarget();  // sets goal and text from `target` and `paramText`; call it once
};

// Call it for each use, because some templates get a random name or length, and the range of one depends on the player's fans.
std::vector<DailyMission> missionTable(int supporters);
