// Shown on weekdays in place of the team matches: the five best teams of last weekend, and the time until the next.
#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"
#include "ui/popups/PopupBase.h"

class PopupTeamMatchesAwaiting : public PopupBase {
 public:
  void setUp(std::vector<TeamMatchLeadersItem> topFive) { topFive_ = std::move(topFive); }

 protected:
  void build() override;

 private:
  void addBoard(std::string heading);
  void addCountdown(float width);

  std::vector<TeamMatchLeadersItem> topFive_;
};

// A poster in the same frame. Nothing opens it yet.
class PopupTeamMatches : public PopupBase {
 protected:
  void build() override;
};
