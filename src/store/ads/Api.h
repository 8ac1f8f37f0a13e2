// Advertisements, and videos that pay a reward.
#pragma once

#include "AdManager.h"
#include "RewardedVideoManager.h"
#include "core/Words.h"

// An advertisement behind the overlay, with the music hushed. `then` runs once, on a later frame, unless the page changes first.
// After a video the server is heard before, unless it stays silent, so that a claim reaches it.
void adBreak(Alive::Token owner, bool rewarded, Fn then);
