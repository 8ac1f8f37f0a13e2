// The strip across the top of the lobby: the way home, the store, and the player's balances.
#pragma once

#include "core/Words.h"

void addLobbyTopBar(Node* in);

float lobbyMargin();  // the space to leave free at either side of a wide frame
void reportLobbyTap(const char* action);
