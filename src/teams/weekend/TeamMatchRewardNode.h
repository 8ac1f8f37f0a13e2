// One tier of the ranking rewards as a row. Its origin is its left end, at half its height.
#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"

class TeamMatchRewardNode : public Node {
 public:
  TeamMatchRewardNode(float width, const RewardItem& tier, bool focused);

  const float rowHeight = .088_h;
};

const RewardItem* reachedTier(const TeamMatchesPageData& page);  // the first that covers the own team's rank, or null
