// What follows when the server does not grant a reward that the game was sure of. `askedOn` is the page where it was asked for.
// If a match has begun since, the player finishes it first, and sees no alert.
#pragma once

#include "core/Ask.h"

void logInAnew(engine::Alive::Token askedOn);  // by way of the title, where everything is fetched again

// True unless the reply is ok. A refusal leads to the title. If it's unclear whether the reward was granted, shows an alert, and fetches
// boosters and stadium items again. The balances have been fetched by then, because of `.spends`.
bool outOfStep(const Reply& reply, std::string title, engine::Alive::Token askedOn);
