// What every request that spends gold or diamonds has in common.
#pragma once

#include "Api.h"
#include "core/Ask.h"

// Sent once only, under the loading overlay. `done` runs on whichever page the player is by then, so that nothing paid is lost.
// After an answer that decides nothing the balances are fetched, since the server may have booked it all the same.
void askToPay(int command, const Body& body, Done done);
bool undecided(const Reply& reply);

// The purchase sound, then catalogue, owned items and balances anew, under the overlay.
void reloadAfterPurchase(engine::Alive::Token owner, std::function<void()> done);
