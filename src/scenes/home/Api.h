// The home page. While another one runs, all but `createScene` and a forced `updateBadges` do nothing.
#pragma once

#include "core/Words.h"

class ModesScene {
 public:
  static Ref<Node> createScene();

  static void addNewItemBadgeToStore();
  // Of friends and news. Unforced it asks only after ten minutes without a visit; forced from another page, at the next one.
  static void updateBadges(bool force);
  static void updateMissionsBadge();
  static void updateSkillBadge();
  static void hideTeamBadge();
  static void updateTimers();  // after a time in the background

  static void openZebCup();  // offline only
  static void openNewFriendsWindow();
};

// Where its counters stand, from the centre of the frame: prizes fly there.
Vec2 homeGoldPlace();
Vec2 homeDiamondPlace();
