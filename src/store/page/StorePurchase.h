// Asking and paying on the store's page. What the server grants is booked even if the page has gone by then.
#pragma once

#include <functional>

#include "StoreTab.h"

// Guard each with its owner's `alive`, because the owner may be gone when it is called.
struct PurchaseOutcomes {
  std::function<void(const StoreOffer&)> bought;
  std::function<void(const StoreOffer&)> videoCounted;  // and the item is still locked
  Fn unsure;                                            // the server may or may not have booked it
};

void purchaseOffer(const StoreOffer& offer, const PurchaseOutcomes& outcomes);
void watchVideoFor(const StoreOffer& offer, const PurchaseOutcomes& outcomes);
