#pragma once

#include <string>

#include "engine/Life.h"

// What features hear of the player's coming and going. Each connects in its start function. Whoever brings it about calls the
// function, which first renews `account`, so that no answer for the one before comes after the signal.

// The player has logged out, or chosen another account. What was stored `Of::Account` is erased, `accountPutAside` has fired.
// Connect here only to reset what `Of::Account` doesn't cover: what is stored elsewhere, or has a starting value.
inline engine::Signal<> accountEnded;
void endAccount();

// Also when offline play begins or ends, or another server is chosen: drop what memory holds of the account (replies, counters), and
// nothing that is stored.
inline engine::Signal<> accountPutAside;
void putAccountAside();
void exchangeAccount(const std::string& serverLeft, const std::string& server);  // each keeps what is stored of its own

// The player is back where servers are chosen. Chats close, and nobody waits for a reply any more.
inline engine::Signal<> splashEntered;
void enterTitle();
