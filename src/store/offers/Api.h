// The offers that come by themselves: a diamond packet for less, and a bundle that suits what the player spends.
#pragma once

#include "BundleOfferManager.h"
#include "OfferManager.h"

bool checkShowOffers();  // the sale, then the bundle; true when either opens its popup

struct FreeCorners {  // while one exists, the offers in the lower corners are hidden, because they would cover the popup
  FreeCorners();
  ~FreeCorners();
  FreeCorners(const FreeCorners&) = delete;
  FreeCorners& operator=(const FreeCorners&) = delete;
};
