#pragma once

#include "core/Words.h"

class PlayerSkillManager {
 public:
  static PlayerSkillManager* getInstance();
  void fetchData(Fn done = {});
};

class PopupPlayerSkills {
 public:
  static PopupPlayerSkills* getActivePopup();  // null: not open
  void updateData();
};
