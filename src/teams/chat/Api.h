// The team's chat, and the words that are not allowed in it.
#pragma once

#include "BlacklistManager.h"
#include "core/Words.h"
#include "teams/service/Records.h"

struct SharedResult {
  TeamMember player{};
  int myScore = 0;
  TeamMember opponent{};
  int opponentScore = 0;
  bool isClanMatch = false;
};

void closeTeamChat();
void countNewChatMessages(std::function<void(int)> done);
void postMatchResult(const SharedResult& result, Fn done);  // on the wall, by way of the lobby
