// What follows when the server does not grant a reward that the game was sure of.
#pragma once

#include "core/Ask.h"

void logInAnew();  // by way of the title, where everything is fetched again

// True unless the reply is ok. A refusal leads to the title. If nobody knows whether it was granted, the player is told. The balances
// are there by then, and the boosters and stadium items are fetched.
bool outOfStep(const Reply& reply, std::string title);
