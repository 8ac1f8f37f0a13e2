// The counts on the home page's cards and on its news button.
#pragma once

#include "core/Words.h"
#include "engine/Clock.h"

class Badge;
class ButtonImage;
class ModeRow;

class HomeBadges {
 public:
  HomeBadges(const ModeRow& row, ButtonImage* newsButton);

  void updateMissionsBadge();
  void updateTeamBadge();
  void hideTeamBadge();
  void updateSkillBadge();
  void updateFriendsAndNews(bool force);
  static void askAtNextVisit();
  static void forgetAccount();

  bool leadsToRequests() const;  // whether the friends screen should open with the requests
  int takeNews();                // returns how many are new, and hides their badge

 private:
  void createBadges();  // of friends and news

  // Null where the card has none.
  Badge* team_;
  Badge* missions_;
  Badge* skills_;
  Badge* social_;
  Badge* news_;
  int newAnnouncements_ = 0;
  engine::Timer nextMissions_{};
  Alive alive_;
};
