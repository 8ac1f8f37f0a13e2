#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"

class PopupBase;

PopupBase* openTeamMatches();           // with the page that the manager has fetched
void raiseTeamMatchesChatBadge(int n);  // nothing while that screen is closed
PopupBase* openTeamMatchesAwaiting(std::vector<TeamMatchLeadersItem> topFive);
PopupBase* openTeamMatchReport(TeamMatchReportStruct rows);
PopupBase* openTeamBags();  // the bag in progress

// A reward's amount or name, and its pulsing picture. Each is a node about the origin of `in`.
struct RewardLook {
  float textSize = .035_h;
  bool onWall = false;  // diamonds are counted in white, and gold never has the smallest packet's picture
};
Node* addRewardText(Node* in, const std::string& kind, int value, RewardLook rewardLook = {});
Node* addRewardPicture(Node* in, const std::string& kind, int value, RewardLook rewardLook = {});

class TeamMatchChest {
 public:
  static void receiveGold(int count, Fn done);  // a chest appears on the page, and the coins fly into it
};
