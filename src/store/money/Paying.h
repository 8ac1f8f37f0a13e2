// What follows a purchase.
#pragma once

#include "Api.h"
#include "core/Ask.h"

// The purchase sound, then catalogue, owned items and balances anew, under the overlay.
void reloadAfterPurchase(engine::Alive::Token owner, std::function<void()> done);
