// Asking and paying on the store's page. What the server grants is booked even if the page has gone by then.
#pragma once

#include <functional>

#include "StoreTab.h"

// Each is guarded by its owner.
struct PurchaseOutcomes {
  std::function<void(const StoreOffer&)> bought;
  std::function<void(const StoreOffer&)> videoCounted;  // and the item is still locked
  Fn unsure;                                            // the server may or may not have booked it
};

void purchaseOffer(const StoreOffer& offer, const PurchaseOutcomes& outcomes);
void watchVideoFor(const StoreOffer& offer, const PurchaseOutcomes& outcomes);
