#pragma once

#include "core/Words.h"

class ModesScene {  // the home page; what it shows is refreshed only while it runs
 public:
  static Ref<Node> createScene();
  static void addNewItemBadgeToStore();
  static void updateBadges(bool friends);
  static void updateSkillBadge();
  static void hideTeamBadge();
  static void updateTimers();
};
