// Advertisements, and videos that pay a reward.
#pragma once

#include "AdManager.h"
#include "RewardedVideoManager.h"
#include "core/Words.h"

// An advertisement behind the overlay, with the music hushed. `then` runs once, on a later frame, unless the page changes first;
// after a video only when the server has been heard, so that a claim reaches it.
void adBreak(Alive::Token owner, bool rewarded, Fn then);
