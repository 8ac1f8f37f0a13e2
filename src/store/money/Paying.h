// What follows a purchase.
#pragma once

#include "Api.h"
#include "core/Ask.h"
#include "core/Stored.h"

// Plays the purchase sound, and fetches catalogue, owned items and balances again, under the overlay.
void reloadAfterPurchase(engine::Alive::Token owner, std::function<void()> done);

// Asks what the player has spent so far; `done` runs only if the answer is ok. The answer also says whether a purchase has removed the
// advertisements. Only the server knows that, so `adsInQuestion` stays true until it has answered.
void askSpending(engine::Alive::Token owner, std::function<void(const Json& spending)> done = {});
Stored<bool> adsInQuestion();
