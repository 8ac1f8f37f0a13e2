// Advertisements, and videos that pay a reward.
#pragma once

#include "AdManager.h"
#include "RewardedVideoManager.h"
#include "core/Words.h"

// An advertisement behind the overlay, with the music hushed. `then` runs once, on a later frame, unless the page changes first.
// After a video it first waits for an answer of the server, or for the timeout, so that a claim in `then` gets through.
void adBreak(Alive::Token owner, bool rewarded, Fn then);
