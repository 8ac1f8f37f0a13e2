// The strip across the top of the lobby: the way home, the store, and the player's balances.
#pragma once

#include "core/Words.h"

void addLobbyTopBar(Node* in);

float lobbyMargin();  // what a wide frame leaves free on either side
void reportLobbyTap(const char* action);
