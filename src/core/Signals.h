#pragma once

#include "engine/Life.h"

// `accountEnded`: the player has logged out, or chosen another account or server. Whoever keeps anything of the account
// resets it then: replies, counters, requests on their way, stored keys.
// `splashEntered`: the player is back where servers are chosen. Chats close, and nobody waits for a reply any more.
inline engine::Signal<> accountEnded, splashEntered;
