// The offers that come by themselves: a diamond packet for less, and a bundle that suits what the player spends.
#pragma once

#include "BundleOfferManager.h"
#include "OfferManager.h"

bool checkShowOffers();  // the sale, then the bundle; true when either opens its popup

struct FreeCorners {  // no offer waits in the lower corners while one lives: it would lie above the popup that needs them
  FreeCorners();
  ~FreeCorners();
  FreeCorners(const FreeCorners&) = delete;
  FreeCorners& operator=(const FreeCorners&) = delete;
};
