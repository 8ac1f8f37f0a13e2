#pragma once

#include <string>

#include "Api.h"

// What the screens say and show of a skill. The texts are translated.
struct SkillWords {
  static SkillWords of(SkillType skill);
  static std::string upgradeNow(SkillType skill);  // with the diamond price

  std::string name;
  std::string picture;
  std::string upgradeTitle;
  std::string question;  // with %i for the level
  std::string explanation;
};
