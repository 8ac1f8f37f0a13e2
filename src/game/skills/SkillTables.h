#pragma once
// Levels and prices: what a level does in a match, and what the server says of a skill.

#include <string>

#include "Api.h"
#include "engine/Clock.h"
#include "match/Rules.h"

struct SkillRecord {
  int level = 0;     // in play; the player may choose a lower one than reached
  int maxLevel = 1;  // the highest reached
  int upgradeGold = 0;
  int skipDiamond = 0;
  bool upgrading = false;
  bool ready = false;  // the wait is over, the level can be collected
  bool videoAllowed = false;
  engine::Deadline endTime{};
};

std::string skillKey(SkillType skill);  // in commands and replies
SkillRecord readSkillRecord(const Json& skillData, SkillType skill);
match::Skills factorsOfLevels(const SkillLevels& levels);  // a level outside the table counts as the nearest
