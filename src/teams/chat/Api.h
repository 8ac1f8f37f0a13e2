// The team's chat, and the words that are not allowed in it.
#pragma once

#include "BlacklistManager.h"
#include "core/Words.h"

void closeTeamChat();
void countNewChatMessages(std::function<void(int)> done);
