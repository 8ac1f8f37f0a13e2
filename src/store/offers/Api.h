// The offers that come by themselves: a diamond packet for less, and a bundle that suits what the player spends.
#pragma once

#include "BundleOfferManager.h"
#include "OfferManager.h"

bool checkShowOffers();                  // the sale, then the bundle; true when either opens its popup
void setCornerOffersVisible(bool show);  // they lie above all popups, so one that needs the corners hides them
