// What follows a purchase.
#pragma once

#include "Api.h"
#include "core/Ask.h"
#include "core/Stored.h"

// The purchase sound, then catalogue, owned items and balances anew, under the overlay.
void reloadAfterPurchase(engine::Alive::Token owner, std::function<void()> done);

// What the player has spent so far; `done` hears of a good answer only. It tells, too, whether a purchase has ended the
// advertisements, which the server alone knows: the question stays open until it was answered.
void askSpending(engine::Alive::Token owner, std::function<void(const Json& spending)> done = {});
Stored<bool> adsInQuestion();
