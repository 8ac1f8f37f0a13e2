// The weekend's screen: standings, rewards, the chest, and the way into a team match.
#pragma once

#include <optional>

#include "TeamMatchActions.h"
#include "engine/Clock.h"
#include "ui/popups/PopupBase.h"

class Badge;
class TeamBanner;
struct TeamMatchesPageData;

class PopupTeamMatch : public OnlyPopup<PopupTeamMatch> {
 public:
  void setUp();
  void increaseChatBadgeCount(int n);

 protected:
  void build() override;
  void closed() override { actions_->withdrawQuestion(); }

 private:
  void addHeader(const TeamMatchesPageData& page);
  void setTime(TeamBanner& banner, engine::Deadline end);
  void addChest(TeamBanner& banner, int gold);
  void addHelp();
  void openReport();
  void openStandings(int aroundTeam);  // 0: from the top

  std::optional<TeamMatchActions> actions_;
  Badge* chatBadge = nullptr;
  int chatBadgeCount = 0;
};
