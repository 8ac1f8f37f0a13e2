// The home page. All but `createScene` do nothing while another page runs.
#pragma once

#include "core/Words.h"

class ModesScene {
 public:
  static Ref<Node> createScene();

  static void addNewItemBadgeToStore();
  static void updateBadges(bool force);  // of friends and news; unforced it asks only after ten minutes without a visit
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
