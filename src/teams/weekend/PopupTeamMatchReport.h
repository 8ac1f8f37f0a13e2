// What each member has done for the team this weekend.
#pragma once

#include "teams/service/MatchRecords.h"
#include "ui/PopupBase.h"

class PopupTeamMatchReport : public OnlyPopup<PopupTeamMatchReport> {
 public:
  void setUp(TeamMatchReportStruct rows) { userData = std::move(rows); }

 protected:
  void build() override;

 private:
  TeamMatchReportStruct userData;
};
