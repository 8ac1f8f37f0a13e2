// What follows when the server does not grant a reward that the game was sure of. `askedOn` is the page where it was asked for.
// If somebody has started a match since, the player stays in it and sees no alert.
#pragma once

#include "core/Ask.h"

void logInAnew(engine::Alive::Token askedOn);  // by way of the title, where everything is fetched again

// True unless the reply is ok. A refusal leads to the title. If nobody knows whether it was granted, the player is told. The balances
// are there by then, and the boosters and stadium items are fetched.
bool outOfStep(const Reply& reply, std::string title, engine::Alive::Token askedOn);
