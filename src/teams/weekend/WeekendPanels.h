// The middle of the weekend's screen: the best teams and the own one on the left, the rewards and the play button on the right.
#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"

class WeekendPanels : public Node {
 public:
  struct Taps {
    Fn leaders;
    Fn ownRank;
    Fn rewards;
    Fn play;
  };
  WeekendPanels(const TeamMatchesPageData& page, const Taps& taps);

  Label* matchesLeftLabel = nullptr;

 private:
  Node* addPanel(Rect place, const char* picture, const char* icon, std::string heading);
  void addLeaders(Rect place, const TeamMatchesPageData& page);
  void addRewards(Rect place, const TeamMatchesPageData& page);
  void addOwnRank(Rect place, const TeamMatchLeadersItem& team);
  void addPlayButton(Vec2 at, const TeamMatchesPageData& page, Fn play);
  void addTapArea(Rect place, const char* name, Fn tap);
};
