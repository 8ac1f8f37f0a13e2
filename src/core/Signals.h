#pragma once

#include <string>

#include "engine/Life.h"

// Signals about the player's coming and going. Features connect in their start function. To bring one about, call the function below it.
// That renews `account` first, so that no answer for the former account comes after the signal.

// The player has logged out, or chosen another account. What was stored `Of::Account` is erased, `accountPutAside` has fired.
// Connect here only to reset what `Of::Account` doesn't cover: what is stored elsewhere, or has a starting value.
inline engine::Signal<> accountEnded;
void endAccount();

// Also fires when offline play begins or ends, or another server is chosen. Drop what memory holds of the account (replies, counters), but
// nothing that is stored.
inline engine::Signal<> accountPutAside;
void putAccountAside();
void exchangeAccount(const std::string& serverLeft, const std::string& server);  // each server keeps what is stored for it

// The player is back where servers are chosen. Chats close, and nobody waits for a reply any more.
inline engine::Signal<> splashEntered;
void enterTitle();
