// The offers that come by themselves: a diamond packet for less, and a bundle that suits what the player spends.
#pragma once

#include "BundleOfferManager.h"
#include "OfferManager.h"

bool checkShowOffers();  // the sale, then the bundle; true when either opens its popup

struct FreeCorners {  // a popup's member: hides the offers in the lower corners, because they would cover the popup
  FreeCorners();
  ~FreeCorners();
  FreeCorners(const FreeCorners&) = delete;
  FreeCorners& operator=(const FreeCorners&) = delete;
};
