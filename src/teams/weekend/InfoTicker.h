// The strip at the foot of the weekend's screen, along which notable results pass. A name leads to that player's profile.
#pragma once

#include "core/Words.h"
#include "teams/service/MatchRecords.h"

void addInfoTicker(Node* in, const std::vector<SpecialMatchInfo>& matches);
