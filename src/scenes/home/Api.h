// The home page. While another one runs, all but `createScene` and a forced `updateBadges` do nothing.
#pragma once

#include "core/Words.h"

class ModesScene {
 public:
  static Ref<Node> createScene();

  static void addNewItemBadgeToStore();
  // Updates the counts of friend requests and news. Unless forced, it asks the server only after a failed request or ten minutes without a
  // visit. If forced on another page, it asks at the next visit.
  static void updateBadges(bool force);
  static void updateMissionsBadge();
  static void updateSkillBadge();
  static void hideTeamBadge();
  static void updateTimers();  // after a time in the background

  static void openZebCup();  // offline only
  static void openNewFriendsWindow();
};

// The places of the page's gold and diamonds, from the centre of the frame. Prizes fly there.
Vec2 homeGoldPlace();
Vec2 homeDiamondPlace();
