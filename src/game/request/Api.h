// Asking for a private match with settings of one's own and a bet.
#pragma once

#include "core/Words.h"

void openMatchRequest(const std::string& friendId);
void openTeamMatchRequest(std::function<void(int bet)> created);  // on the team's wall; `created` runs once the server has taken it
