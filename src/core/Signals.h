#pragma once

#include "engine/Life.h"

// `accountEnded`: at log-out, and when another account or server is chosen. Whoever keeps data of the account resets it then.
// `splashEntered`: the player is back where servers are chosen.
inline engine::Signal<> accountEnded, splashEntered;
